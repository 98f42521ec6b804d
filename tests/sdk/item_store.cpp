// The first publisher's item store, and the files that it and its archives come from.
#include "sdk/item_store.h"

#include <gmock/gmock.h>

#include "engine/engine.h"
#include "engine/files.h"
#include "engine/settings.h"
#include "sdk/config_file.h"
#include "sdk/event_dispatcher.h"
#include "sdk/pack_file.h"
#include "sdk/player_utils.h"
#include "sdk/scramble.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class ItemStore : public ::testing::Test {
 protected:
  static std::string At(const char* name) { return Files::Get().Path(name); }
  static void Write(const std::string& path, const std::string& bytes) {
    // Both helpers return an error, so false means success. The folder is made first because tests
    // write to places that do not exist yet.
    ASSERT_FALSE(MakeFolders(path.substr(0, path.rfind('/'))));
    ASSERT_FALSE(WriteFile(path, bytes));
  }
  static std::string Read(const std::string& path) {
    std::string bytes;
    // A file that cannot be read gives "none", which keeps it apart from one that is empty.
    return ReadFile(path, bytes) ? "none" : bytes;
  }

  Engine engine{{PACKED_CONTENT, {}}};
};

TEST_F(ItemStore, ChangesAreKeptAndToldAndNothingIsSpentThatIsNotThere) {
  auto& items = QItemManager::Instance();
  items.LoadConfig();
  std::vector<int> told;
  auto& events = QGameEventDispatcher::Instance();
  OnEvent listener = [&](Live*, const QGameEvent& event) {
    auto& change = static_cast<const QItemCountChangeEvent&>(event);
    told.push_back(change.isConsume ? -change.itemId : change.itemId);
    told.push_back(change.nums);
  };
  events.addListener(QItemCountChangeEvent::kTag, listener);
  // Added twice on purpose: the list below holds each change once, so the same listener is not
  // registered again.
  events.addListener(QItemCountChangeEvent::kTag, listener);
  LogData why;
  EXPECT_TRUE(items.AddItem(2, 3));
  EXPECT_FALSE(items.UseItem(2, 5, &why));
  EXPECT_TRUE(items.UseItem(2, 3, &why));
  EXPECT_FALSE(items.AddItem(77, 1)) << "there is no such item";
  EXPECT_TRUE(items.AddItem(1, INT_MAX) && items.AddItem(1, INT_MAX)) << "as many as can be counted";
  items.UpgradeItemTo(1, 4);
  // The refused use of 5 out of 3 and the unknown item 77 tell nothing, and neither does the
  // upgrade. Both large additions are told in full, although the count stops at INT_MAX.
  EXPECT_THAT(told, ElementsAre(2, 3, -2, -3, 1, INT_MAX, 1, INT_MAX));
  // Each entry is id, count and level. Item 2 has been used up and is left out.
  EXPECT_EQ(items.GetItemDataString(), "1_2147483647_4,");

  // A fresh item with just an id reads the rest from storage, so the level cannot come from the
  // manager's memory.
  QItem again;
  again.itemId = 1;
  again.Init();
  EXPECT_EQ(again.Level(), 4) << "it is stored";
  again.CountStr = "~~~";
  EXPECT_EQ(again.Count(), 0) << "what cannot be read is none";
}

TEST_F(ItemStore, ListenersMayComeAndGoWhileTheyAreCalled) {
  auto& events = QGameEventDispatcher::Instance();
  std::string heard;
  OnEvent late = [&](Live*, const QGameEvent&) { heard += "late "; };
  OnEvent first = [&](Live*, const QGameEvent& event) {
    heard += "first ";
    // Adds one listener and removes itself in the middle of a dispatch. The new one must wait for
    // the next event and the old one must not hear it, which gives "first late " for two events.
    events.addListener(event.TAG, late);
    events.removeListener(event.TAG, first);
  };
  events.addListener(QItemUpgradeEvent::kTag, first);
  events.dispatcherEvent(nullptr, QItemUpgradeEvent(1));
  events.dispatcherEvent(nullptr, QItemUpgradeEvent(1));
  EXPECT_EQ(heard, "first late ");
}

TEST_F(ItemStore, ADownloadedListCountsUntilItIsDamaged) {
  std::string downloaded = QFileUtil::PathOf("items"), text = R"([{"id":9,"name":"Key"}])";
  std::string scrambled = sdk::Encode(text);
  // The length 12 is given because the text contains zero bytes, at the first of which a plain
  // string would end. After these bytes come the length of the scrambled list, in one byte, and
  // the list.
  Write(downloaded, std::string("\5\0\0\0........", 12) + char(scrambled.size()) + scrambled);
  EXPECT_EQ(QFileUtil::loadConfig("items")[0]["name"].Text(), "Key");
  // The second argument passes over the downloaded list and reads the packaged one, whose first id
  // is 1.
  EXPECT_EQ(QFileUtil::loadConfig("items", true)[0]["id"].Int(), 1);
  // Plain text without the leading bytes cannot be read as a list. The packaged one is used
  // instead, and the damaged file is deleted so that it is not tried again.
  Write(downloaded, text.substr(3));
  EXPECT_EQ(QFileUtil::loadConfig("items")[0]["id"].Int(), 1);
  EXPECT_FALSE(FileExists(downloaded));
}

TEST_F(ItemStore, StoredValuesBelongToTheirDevice) {
  QPlayerUtils::Save("best", 7);
  EXPECT_EQ(QPlayerUtils::GetInt("best", 3), 7);
  EXPECT_EQ(QPlayerUtils::GetInt("other", 3), 3);
  // With another device id the value stored before is no longer found, even under the same key.
  Settings::Get().SetText("imei", "another");
  EXPECT_FALSE(QPlayerUtils::HasKey("best"));
}

TEST_F(ItemStore, PacksComeBackAsTheyWere) {
  std::string large(300'000, 'x');
  Write(At("from/settings.xml"), "<a/>");
  Write(At("from/hero.bin"), large);
  // The settings file goes in as the archive's own entry and the others follow it. The pack is
  // then compressed and restored, so both steps are checked by what is unpacked last.
  ASSERT_TRUE(QUtil::zipFile(At("from/settings.xml"), {At("from/hero.bin")}, At("to/pack")));
  ASSERT_TRUE(CompressFileUtil::CompressFileLZMA(At("to/pack"), At("to/packed")));
  ASSERT_TRUE(CompressFileUtil::DecompressFileLZMA(At("to/packed"), At("to/again")));
  bool validate = false;
  auto items = QUtil::unZipFile(At("to/again"), validate);
  ASSERT_TRUE(items && items->size() == 2 && validate);
  EXPECT_TRUE(items->front().isArchive && !items->back().isArchive);
  EXPECT_EQ(Read(items->front().path), "<a/>");
  // Entries are written beside the pack, so this file appears in "to" and not in "from".
  EXPECT_EQ(Read(At("to/hero.bin")), large);
  // A pack that was never compressed is refused. In the next check a missing source fails as well,
  // and leaves no half-written pack behind.
  EXPECT_FALSE(CompressFileUtil::DecompressFileLZMA(At("to/pack"), At("to/none")));
  EXPECT_FALSE(QUtil::zipFile(At("missing"), {}, At("to/none")) || FileExists(At("to/none")));
}

TEST_F(ItemStore, APackWritesNowhereElse) {
  auto pack = [](const std::string& first, const std::string& second) {
    // The first line begins with the length of the whole list, written over two of the dashes. For
    // "3|||a" and "3|||b" that is 51. The six letters behind the list are the contents, "abc" for
    // a and "def" for b.
    std::string list = "----------------\n2\n" + first + "\n" + second + "\n0123456789876543210\n";
    return list.replace(0, 2, std::to_string(list.size())) + "abcdef";
  };
  // The huge size is accepted and gives what is left, "def". Names that climb out, start at the
  // root or are blank are refused, as are a negative size and an entry without a name.
  struct {
    std::string first, second;
    bool good;
  } const cases[] = {
      {"3|||a", "3|||b", true},     {"3|||a", "99999999999|||b", true},  // cut off: what is there
      {"3|||a", "3|||../b", false}, {"3|||a", "3|||/tmp/b", false},     {"3|||a", "3|||..", false},
      {"3|||a", "3||| ", false},    {"3|||a", "-3|||b", false},         {"3|||a", "3", false},
  };
  for (auto& [first, second, good] : cases) {
    Write(At("in/pack"), pack(first, second));
    // Starts as the opposite of what is expected, so the check below passes only if the call has
    // set it.
    bool validate = !good;
    auto items = QUtil::unZipFile(At("in/pack"), validate);
    EXPECT_EQ(items.has_value(), good) << second;
    EXPECT_EQ(validate, good) << second;
    EXPECT_EQ(Read(At("in/b")), good ? "def" : "none") << second;
    // This is where "../b" would land, one folder above the pack.
    EXPECT_FALSE(FileExists(At("b")));
    (void)DeleteFile(At("in/b"));
  }
}

}  // namespace
