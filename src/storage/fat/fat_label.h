#pragma once

#include "storage/fat/fat_error.h"
#include "storage/fat/fat_record.h"

class tFatDrive;

/** Names the card in a mounted drive; blanks alone take its name away. */
tFatError SetFatLabel(tFatDrive& drive, const tShortName& label, tFatStamp now);
