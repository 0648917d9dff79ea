#include "host/file.h"

#include <gtest/gtest.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>

#include "host/folder.h"

namespace fs = std::filesystem;

/** The system's own, unless a test has it fail. */
static int lockFailure = 0;
extern "C" int flock(int file, int operation) noexcept {
  if (lockFailure == 0) return static_cast<int>(syscall(SYS_flock, file, operation));
  errno = lockFailure;
  return -1;
}

class HostFile : public testing::Test {
 protected:
  HostFile() {
    char name[] = "/tmp/host_file_XXXXXX";
    folder = mkdtemp(name);
  }
  ~HostFile() override { fs::remove_all(folder); }
  std::string folder;
};

TEST_F(HostFile, ReadsWhatWasWrittenUpToTheEnd) {
  host::tFile file(folder + "/a", host::tFile::tAccess::Create);
  ASSERT_TRUE(file.WriteAt(3, "sail", 4));
  char text[8] = {};
  EXPECT_EQ(file.ReadAt(3, text, 8), 4u);
  EXPECT_STREQ(text, "sail");
  EXPECT_EQ(file.Size(), 7);
  EXPECT_FALSE(host::tFile(folder + "/missing", host::tFile::tAccess::Write).IsOpen());
}

TEST_F(HostFile, WhereThereAreNoLocksNobodyIsKeptAway) {
  host::tFile first(folder + "/a", host::tFile::tAccess::Create);
  host::tFile second(folder + "/a", host::tFile::tAccess::Write);
  lockFailure = ENOLCK;  // what network drives say
  EXPECT_TRUE(first.Lock() && second.Lock());
  lockFailure = 0;
}

TEST_F(HostFile, OneHolderOfTheLock) {
  host::tFile first(folder + "/a", host::tFile::tAccess::Create);
  host::tFile second(folder + "/a", host::tFile::tAccess::Write);
  EXPECT_TRUE(first.Lock());
  EXPECT_FALSE(second.Lock());
  first.Close();
  EXPECT_TRUE(second.Lock());
}

TEST_F(HostFile, PathsOfTheInstrumentFindFilesWhateverTheirLetterCase) {
  fs::create_directories(folder + "/Maps0/Thalasso");
  host::tFile(folder + "/Maps0/Thalasso/Harbour.Map", host::tFile::tAccess::Create);
  EXPECT_EQ(host::HostPath(folder + "\\MAPS0\\thalasso\\HARBOUR.MAP"),
            folder + "/Maps0/Thalasso/Harbour.Map");
  EXPECT_EQ(host::HostPath(folder + "\\maps0\\New.map"), folder + "/Maps0/New.map");
  ASSERT_EQ(host::ListFolder(folder + "/Maps0").size(), 1u);
  EXPECT_TRUE(host::ListFolder(folder + "/Maps0")[0].isFolder);
}
