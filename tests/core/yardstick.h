#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdio>
#include <fstream>
#include <string>
#include <vector>

/** Sends lines through a program of the system and gives back its answers, one for each line. */
inline std::vector<std::string> AskYardstick(const std::string& command,
                                             const std::vector<std::string>& questions) {
  const std::string path = testing::TempDir() + "yardstick-questions-" + std::to_string(getpid());
  std::ofstream file(path);
  for (const std::string& question : questions) file << question << '\n';
  file.close();

  std::vector<std::string> answers;
  FILE* pipe = popen((command + " <" + path).c_str(), "r");
  char line[500];
  while (pipe && std::fgets(line, sizeof line, pipe)) answers.emplace_back(line);
  const int result = pipe ? pclose(pipe) : -1;
  std::remove(path.c_str());
  EXPECT_EQ(result, 0) << command;
  EXPECT_EQ(answers.size(), questions.size()) << command;
  answers.resize(questions.size());
  return answers;
}
