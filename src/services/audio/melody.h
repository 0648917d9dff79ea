#pragma once

#include <string_view>

#include "services/audio/variant_list.h"

/** A tune that is repeated for ever, from the letters in which folk tunes are written down:
 *
 *      "G2 G2 G E4 | ^F c' G, z2 | (3ceg c4"
 *
 *  C to B are the notes from 256 Hz up, c to b those an octave higher, c' is one more and G, one
 *  less. ^ makes its note sharp and z is a rest. A note takes 128 ms, or as many times that as the
 *  number behind it says; three notes behind (3 take the time of two. Bars are for the eye. */
tVariantList Melody(std::string_view notes);
