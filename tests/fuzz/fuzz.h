#pragma once

#include <gtest/gtest.h>

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <vector>

/** Readers of outside bytes are played here with damaged input. One file for each reader, with what
 *  it links in the first line:
 *
 *      // links: core
 *      #include "fuzz/fuzz.h"
 *
 *      bool FuzzXml(std::span<const std::uint8_t> bytes) {
 *        ...read them...
 *        return whatCameOutIsSound;  // a crash or a false is a find
 *      }
 *      FUZZ(FuzzXml, {"<?xml?>\n<a b='1'/>"})
 *
 *  The seeds are whole good inputs, given in the line or as files in tests/fuzz/seeds/FuzzXml/.
 *  Each normal test run mutates them for a moment, always in the same way. For more:
 *
 *      FUZZ_MS=60000 FUZZ_SEED=7 build/checked/bin/test_fuzz --gtest_filter=*Xml
 *
 *  A find is written to FuzzXml.input; FUZZ_INPUT=FuzzXml.input plays just that one. */
#define FUZZ(reader, ...) \
  TEST(Fuzz, reader) { fuzz::Play(#reader, reader, __VA_ARGS__); }

namespace fuzz {

void Play(const std::string& name, const std::function<bool(std::span<const std::uint8_t>)>& reader,
          std::vector<std::string> seeds = {});

}  // namespace fuzz
