#include "bench/project_file.h"

std::string bench::ProjectFile(const std::string& path) { return PROJECT_FOLDER "/" + path; }
