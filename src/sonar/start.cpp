#include "sonar/start.h"

#include "sonar/sonar_items.h"

void StartSonar() { AddSonarItems(); }
