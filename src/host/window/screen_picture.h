#pragma once

#include <QImage>
#include <cstdint>
#include <vector>

namespace host {

/** The unit's screen, 800 x 600 pixels of RGB555. */
constexpr QSize kFrameSize{800, 600};

/** The frame as Qt paints it fastest. Each of its pixels becomes a block of so many by so many, lit
 *  from 0, which is black, to 1. */
QImage ScreenPicture(const std::vector<std::uint16_t>& frame, int block, double light);

}  // namespace host
