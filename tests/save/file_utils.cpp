/*
 * Checks how saves and data files fare on a real disk: enciphered writing, defaults for what is
 * absent, backups, damage, refused access and a changed password. Put plants raw bytes past
 * FileUtils, Read goes through it into a fresh Store, and Bytes shows what lies on the disk. The
 * caught reports are shared within a test and Take empties them, so a check counts only what came
 * since the last Take.
 */
#include "save/file_utils.h"

#include <sys/resource.h>

#include <csignal>
#include <filesystem>

#include "core/cipher.h"
#include "core/error_reports.h"
#include "core/password.h"
#include "engine/files.h"
#include "engine/settings.h"

namespace {

// Gold 5 or Name "new" in a result stands for a member that kept its default.
struct Store {
  int64_t Gold = 5;
  std::string Name = "new";
  template <class C>
  void Columns(C& c) {
    c("Gold", Gold)("Name", Name);
  }
};

struct FileUtilsTest : testing::Test {
  engine::Files files{""};
  // Needs files above it: members are built in the order of their declaration, and this path comes
  // from files.Path.
  engine::Settings settings{files.Path("settings.xml")};
  core::CaughtReports reports;
  FileUtils utils;

  Store Read(const std::string& name, FileUtils::Backup backup = FileUtils::Backup::No) {
    Store store;
    utils.GetXml(name, store, backup);
    return store;
  }
  // ASSERT_FALSE returns from the function when it fails, so this one has to be void; the calling
  // test goes on.
  void Put(const std::string& name, std::string_view bytes) {
    ASSERT_FALSE(engine::WriteFile(utils.GetFullPath(name), bytes));
  }
  std::string Bytes(const std::string& name) {
    std::string bytes;
    (void)engine::ReadFile(utils.GetFullPath(name), bytes);
    return bytes;
  }
};

TEST_F(FileUtilsTest, ASaveFileIsBase64OfTheEncipheredJson) {
  EXPECT_EQ(Read("localsave.txt").Gold, 5) << "no file, no report";
  // 9000000000 does not fit in 32 bits, the name is not ASCII, and Old has no column in Store, so
  // it must be passed over.
  ASSERT_TRUE(utils.WriteXmlThread("localsave.txt", R"({"Gold":9000000000,"Name":"金","Old":1})"));
  EXPECT_EQ(Bytes("localsave.txt"),
            core::EncipherText(R"({"Gold":9000000000,"Name":"金","Old":1})", "q8wmzvcxnhbd7ufoapt2sgyiwme6dzb"));
  EXPECT_EQ(Read("localsave.txt").Gold, 9000000000);
  EXPECT_EQ(Read("localsave.txt").Name, "金");
  Put("plain", R"({"Gold":7})");
  EXPECT_EQ(Read("plain").Gold, 7);
  EXPECT_EQ(Read("plain").Name, "new");
  EXPECT_TRUE(reports.Take().empty());
}

TEST_F(FileUtilsTest, AnyBytesGiveDefaultsOneReportAndAreKeptAside) {
  // The last two get further than the rest: one deciphers well but its JSON is cut off, the other
  // is sound JSON under a different password. The length 3 keeps the leading zero byte, at which a
  // plain literal would end.
  std::vector<std::string> cases = {"",
                                    "AAAA",
                                    "{",
                                    "[1]",
                                    "null",
                                    R"({"Gold":)",
                                    std::string("\0\xff\x80", 3),
                                    *core::EncipherText("{\"Gold\":7", "q8wmzvcxnhbd7ufoapt2sgyiwme6dzb"),
                                    *core::EncipherText("{\"Gold\":7}", "some other password")};
  for (auto& bytes : cases) {
    Put("run", bytes);
    EXPECT_EQ(Read("run").Gold, 5) << bytes;
    auto told = reports.Take();
    ASSERT_EQ(told.size(), 1u) << bytes;
    EXPECT_EQ(told[0].message.find("Gold"), std::string::npos) << "a report holds nothing of the save";
    EXPECT_EQ(Bytes("run.broken"), bytes);
    // Unchanged damage is silent the second time, yet the next case in the same file is reported
    // again, so it is not the name alone that counts.
    EXPECT_EQ(Read("run").Gold, 5);
    EXPECT_TRUE(reports.Take().empty()) << "told once";
  }
  // A member of the wrong kind costs only itself here: Gold falls back to 5 while Name is taken
  // over.
  Put("run", R"({"Gold":"many","Name":"kept"})");
  EXPECT_EQ(Read("run").Gold, 5);
  EXPECT_EQ(Read("run").Name, "kept");
  EXPECT_EQ(reports.Take().size(), 2u) << "at each reading";
  EXPECT_EQ(Bytes("run.broken"), R"({"Gold":"many","Name":"kept"})");
}

TEST_F(FileUtilsTest, ABackupTakesThePlaceOfADamagedSaveButNotOfAMissingOne) {
  auto yes = FileUtils::Backup::Yes;
  // The second write makes the first save the backup, so save holds 2 and save.backup 1. A later 1
  // can come only from the backup.
  for (int gold : {1, 2}) ASSERT_TRUE(utils.WriteXmlThread("save", "{\"Gold\":" + std::to_string(gold) + "}", yes));
  Put("save", "damaged");
  EXPECT_EQ(Read("save", yes).Gold, 1);
  EXPECT_EQ(Read("save", yes).Gold, 1) << "and stays chosen";
  EXPECT_EQ(reports.Take().size(), 1u);

  ASSERT_FALSE(engine::DeleteFile(utils.GetFullPath("save")));
  EXPECT_EQ(Read("save", yes).Gold, 5) << "who removes the save wants to begin anew";
}

// It counted as sound, and the next save made it the backup.
TEST_F(FileUtilsTest, AMemberOfTheWrongKindIsADamageToo) {
  auto yes = FileUtils::Backup::Yes;
  for (int gold : {1, 2}) ASSERT_TRUE(utils.WriteXmlThread("save", "{\"Gold\":" + std::to_string(gold) + "}", yes));
  // Read without a backup, this same text still gave its Name. With a sound backup at hand the
  // older save wins as a whole.
  Put("save", R"({"Gold":"many","Name":"kept"})");
  EXPECT_EQ(Read("save", yes).Gold, 1);
  EXPECT_EQ(reports.Take().size(), 1u);

  for (const char* name : {"save", "save.backup"}) Put(name, R"({"Gold":"many","Name":"kept"})");
  EXPECT_EQ(Read("save", yes).Name, "kept") << "no better one";
  ASSERT_TRUE(utils.WriteXmlThread("save", R"({"Gold":4})", yes));
  EXPECT_EQ(Bytes("save.backup"), R"({"Gold":"many","Name":"kept"})");
}

// The next save made the damaged file the backup, when the disk had refused to put the backup in its place.
TEST_F(FileUtilsTest, WhatWasNotReadWellNeverReplacesABackup) {
  auto yes = FileUtils::Backup::Yes;
  for (int gold : {1, 2}) ASSERT_TRUE(utils.WriteXmlThread("save", "{\"Gold\":" + std::to_string(gold) + "}", yes));
  Put("save", "damaged");
  // It has its own state and knows nothing of the damage, so it must judge the old file before
  // making it the backup. Had the damaged text become the backup, the last reading would not give
  // 1.
  FileUtils next;  // never read it
  ASSERT_TRUE(next.WriteXmlThread("save", R"({"Gold":3})", yes));
  Put("save", "damaged again");
  EXPECT_EQ(Read("save", yes).Gold, 1);
}

// Each try had made the save its own backup first: one damage then took both.
TEST_F(FileUtilsTest, OnAFullDiskTheBackupStaysWhatItIs) {
  auto yes = FileUtils::Backup::Yes;
  for (int gold : {1, 2}) ASSERT_TRUE(utils.WriteXmlThread("save", "{\"Gold\":" + std::to_string(gold) + "}", yes));
  // Writing past the size limit raises SIGXFSZ, which by default ends the process. Ignored, it
  // lets the write fail with an error instead.
  std::signal(SIGXFSZ, SIG_IGN);
  rlimit size{};
  getrlimit(RLIMIT_FSIZE, &size);
  // Only the soft limit drops to 0. The hard one must stay, since an ordinary process cannot raise
  // it again to restore the size below.
  const rlimit full{0, size.rlim_max};
  setrlimit(RLIMIT_FSIZE, &full);
  const bool one = utils.WriteXmlThread("save", R"({"Gold":3})", yes);
  const auto two = utils.Writer({{"save", [] { return "{}"; }, yes}, {"other", [] { return "{}"; }, yes}})();
  // Restored before the checks, since test output sent to a file would hit the limit too. The two
  // results have opposite senses: WriteXmlThread gives true for success, the function from Writer
  // something true for failure.
  setrlimit(RLIMIT_FSIZE, &size);
  EXPECT_FALSE(one);
  EXPECT_TRUE(two);
  Put("save", "damaged");
  EXPECT_EQ(Read("save", yes).Gold, 1);
}

// Looking was refused, which was taken for "no save yet": a new player's data replaced the old save, then its backup.
TEST_F(FileUtilsTest, WhatTheDiskDoesNotShowIsLeftAlone) {
  std::string path = utils.GetFullPath("save");
  // Following a link to itself ends in an error although the entry exists. is_symlink below looks
  // at the link itself, so it still works.
  std::filesystem::create_symlink(path, path);  // can be neither looked at nor read
  EXPECT_EQ(Read("save").Gold, 5);
  EXPECT_EQ(reports.Take().size(), 1u);
  EXPECT_FALSE(utils.WriteXmlThread("save", R"({"Gold":0})"));
  EXPECT_TRUE(std::filesystem::is_symlink(path));
  EXPECT_TRUE(utils.WriteXmlThread("other", "{}"));
  // Asking for the backup makes the difference: after the plain reading other could still be
  // written, now that is refused too and GetTrouble tells why.
  Read("save", FileUtils::Backup::Yes);
  EXPECT_FALSE(utils.WriteXmlThread("other", "{}")) << "what is played without it belongs to nobody";
  EXPECT_EQ(utils.GetTrouble(), FileUtils::Trouble::Unread);
}

TEST_F(FileUtilsTest, TheSaveFolderBelongsToItsUserAlone) {
  EXPECT_EQ(std::filesystem::status(utils.LocalPath()).permissions(), std::filesystem::perms::owner_all);
}

// About one file in 200 deciphers with a wrong password too, to nonsense.
TEST_F(FileUtilsTest, NonsenseFromTheNewPasswordIsNotADamagedFile) {
  settings.SetText(core::kSavePassword.setting, "a password of its own");
  // Made after the setting is stored, while utils was made before it.
  FileUtils changed;
  for (int i = 0; i < 2000; ++i) {
    std::string json = "{\"Gold\":" + std::to_string(i) + "}";
    // At one in 200 about ten of the 2000 texts get past this line. They decipher without an error
    // under the wrong password, so GetXml must also judge what comes out before it settles for
    // that password.
    if (!core::DecipherText(*core::EncipherText(json, core::kSavePassword.usual), "a password of its own")) continue;
    ASSERT_TRUE(utils.WriteXmlThread("old", json));
    Store store;
    changed.GetXml("old", store);
    EXPECT_EQ(store.Gold, i);
  }
  EXPECT_TRUE(reports.Take().empty());
}

TEST_F(FileUtilsTest, AChangedPasswordStillReadsOlderFiles) {
  ASSERT_TRUE(utils.WriteXmlThread("old", R"({"Gold":1})"));
  ASSERT_TRUE(utils.CreateFileOverride("data/config/old.json", "old"));
  settings.SetText(core::kSavePassword.setting, "a password of its own");
  FileUtils changed;
  ASSERT_TRUE(changed.WriteXmlThread("new", R"({"Gold":2})"));
  Store store;
  changed.GetXml("old", store);
  EXPECT_EQ(store.Gold, 1);
  changed.GetXml("new", store);
  EXPECT_EQ(store.Gold, 2);
  EXPECT_EQ(changed.GetFileBytes("data/config", "old.json"), "old");
  // If the new file opened with the usual password, the setting would have had no effect on
  // writing.
  EXPECT_FALSE(core::DecipherText(Bytes("new"), core::kSavePassword.usual));
  EXPECT_TRUE(reports.Take().empty());
}

TEST_F(FileUtilsTest, DataFilesLieUnderEncipheredNames) {
  std::string bytes("\0\x01table\xff", 8);
  ASSERT_TRUE(utils.CreateFileOverride("data/excel/Exp_exp.bytes", bytes));
  EXPECT_EQ(utils.GetFileBytes("data/excel", "Exp_exp.bytes"), bytes);
  // A missing file gives no value, whereas the undecipherable one at the end gives an empty
  // string, so a caller can tell them apart.
  EXPECT_FALSE(utils.GetFileBytes("data/excel", "Other.bytes"));
  EXPECT_FALSE(engine::FileExists(files.Path("data/excel/Exp_exp.bytes")));
  for (auto& entry : std::filesystem::recursive_directory_iterator(files.Folder())) {
    if (entry.is_regular_file() && entry.path().filename() != "settings.xml") {
      ASSERT_FALSE(engine::WriteFile(entry.path(), "no cipher"));
    }
  }
  EXPECT_EQ(utils.GetFileBytes("data/excel", "Exp_exp.bytes"), "");
}

}  // namespace
