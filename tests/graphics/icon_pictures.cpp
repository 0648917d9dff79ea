#include <gtest/gtest.h>

#include "graphics/assets/icon_picture.h"

TEST(IconPicture, MarksLieOnTheirPlaceOnTheMap) {
  struct {
    int first, last, hotX, hotY;
  } const marks[] = {{3, 9, 9, 23},  {10, 14, 6, 12},  {15, 15, 8, 22}, {16, 16, 10, 15},
                     {17, 17, 3, 3}, {18, 18, 14, 14}, {19, 19, 6, 20}, {20, 24, 3, 14}};
  for (auto& mark : marks) {
    for (int number = mark.first; number <= mark.last; ++number) {
      auto icon = tIconPicture::Find(2, number);
      ASSERT_TRUE(icon) << number;
      EXPECT_EQ(icon->hotX, mark.hotX) << number;
      EXPECT_EQ(icon->hotY, mark.hotY) << number;
    }
  }
  for (int number : {0, 1, 2, 25, 26}) {
    auto icon = tIconPicture::Find(2, number);
    ASSERT_TRUE(icon) << number;
    EXPECT_EQ(icon->hotX, icon->width / 2) << number;
    EXPECT_EQ(icon->hotY, icon->height / 2) << number;
  }
}

TEST(IconPicture, EveryIconIsThereAndFitsItsPlace) {
  struct {
    int set, first, last, width, height;
  } const places[] = {
      {0, 0, 0, 20, 20},                                 // a waypoint without a symbol
      {0, 20, 21, 12, 11},                               // arrows beside a value
      {0, 22, 25, 8, 10},                                // arrows of menu rows
      {0, 69, 72, 43, 43},                               // message boxes
      {0, 73, 74, 25, 33},                               // card access
      {0, 114, 114, 20, 20},                             // calls from other ships
      {0, 116, 116, 20, 20}, {0, 124, 126, 24, 24},      // start, destination and anchor
      {0, 143, 158, 25, 25},                             // north, also a mark in list rows
      {0, 159, 159, 28, 14},                             // range in the status bar
      {0, 160, 168, 30, 30},                             // steering display
      {0, 169, 169, 18, 18},                             // corrected fix
      {0, 170, 178, 80, 70},                             // sun and moon
      {0, 179, 179, 9, 3},                               // tick of the depth scale
      {0, 396, 397, 20, 20},                             // title bar: recording
      {0, 402, 403, 20, 20},                             // simulators
      {0, 408, 409, 20, 20}, {0, 10000, 10082, 20, 20},  // the user's symbols
      {3, 0, 5, 46, 28},                                 // fish
  };
  for (auto& place : places) {
    for (int number = place.first; number <= place.last; ++number) {
      auto icon = tIconPicture::Find(place.set, number);
      ASSERT_TRUE(icon) << number;
      EXPECT_LE(icon->width, place.width) << number;
      EXPECT_LE(icon->height, place.height) << number;
      EXPECT_EQ(icon->Pixels().size(), size_t(icon->width) * icon->height);
    }
  }
  EXPECT_FALSE(tIconPicture::Find(0, 20000));
  EXPECT_FALSE(tIconPicture::Find(2, 31));
}

TEST(IconPicture, NoColourIsTakenForASignalOfTheCopier) {
  for (auto& icon : tIconPicture::All()) {
    for (auto pixel : icon.Pixels()) ASSERT_TRUE(pixel != 253 && pixel != 254) << icon.number;
  }
}
