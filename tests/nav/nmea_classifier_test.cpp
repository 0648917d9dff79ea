#include <gtest/gtest.h>

#include "core/nmea_checksum.h"
#include "nav/nmea0183/classifier.h"

namespace {

TEST(NmeaClassifier, KnowsTheSentencesOfAnyTalker) {
  const struct {
    std::string sentence;
    tSentenceKind kind;
  } cases[] = {{"$GPRMC,1", tSentenceKind::Rmc},         {"$GNGGA,1", tSentenceKind::Gga},
               {"$GPGSA,A", tSentenceKind::Gsa},         {"$GPGSV,1,1,3", tSentenceKind::Gsv1},
               {"$GPGSV,5,4,17", tSentenceKind::Gsv4},   {"$GPGSV,5,5,17", tSentenceKind::Unknown},
               {"$GPGSV,1,2,3", tSentenceKind::Unknown}, {"$GPGSV,1,0,3", tSentenceKind::Unknown},
               {"$GPGSV", tSentenceKind::Unknown},       {"$PVMXE,1", tSentenceKind::Mxe},
               {"$PVMXT,1", tSentenceKind::Mxt},         {"$ECWPL,1", tSentenceKind::Wpl},
               {"$CDDSC,12", tSentenceKind::Dsc},        {"$CDDSE,1", tSentenceKind::Dse},
               {"$HCHDG,1", tSentenceKind::Hdg},         {"$GPVTG,1", tSentenceKind::Unknown},
               {"$G1RMC,1", tSentenceKind::Unknown}};
  for (auto [sentence, kind] : cases) {
    NmeaAppendChecksum(sentence);
    EXPECT_EQ(ClassifyNmeaSentence(sentence), kind) << sentence;
  }
}

TEST(NmeaClassifier, TakesNothingDamaged) {
  EXPECT_EQ(ClassifyNmeaSentence("$GPRMC,,V,,,,,,,,,,N*53"), tSentenceKind::Rmc);
  EXPECT_EQ(ClassifyNmeaSentence("$GPRMC,,V,,,,,,,,,,N*54"), tSentenceKind::Unknown);
  EXPECT_EQ(ClassifyNmeaSentence("$GPRMC,,V,,"), tSentenceKind::Unknown);
  EXPECT_EQ(ClassifyNmeaSentence("$GPRM"), tSentenceKind::Unknown);
  EXPECT_EQ(ClassifyNmeaSentence("$PRWIIPRO"), tSentenceKind::Wii);
}

}  // namespace
