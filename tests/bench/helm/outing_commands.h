#pragma once

#include "bench/helm/helm.h"
#include "bench/outing/outing.h"

/** That of the command "outing"; ends the script before there is one. */
tOuting& Outing();

/** The file of the card in the slot. */
std::string CardInSlot();

/** Ends the script with these words unless it is so. */
void Demand(bool isSo, const std::string& otherwise);
