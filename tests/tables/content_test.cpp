// The designers' tables themselves: everything is written right, loads, and names only what exists.
#include <chrono>
#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

#include "core/error_reports.h"
#include "engine/files.h"
#include "engine/log.h"
#include "tables/activities.h"
#include "tables/chapters.h"
#include "tables/characters.h"
#include "tables/csv.h"
#include "tables/drops.h"
#include "tables/equipment.h"
#include "tables/goods.h"
#include "tables/pack.h"
#include "tables/registry.h"
#include "tables/skills.h"
#include "tables/weapons.h"

namespace TableTool {
namespace {

using Strings = std::vector<std::string>;

// Skills that weapons and monsters give themselves. The angel's healing is one of their numbers.
bool IsNeverShown(const std::string& place) {
  // The prefixes are matched against the place text that Content::Each builds, table name, row key
  // and column with spaces between. "Skill_skill 1100005 SkillIcon" is therefore exempt, while
  // "Skill_skill 1100001 SkillIcon" is still checked. Changing the layout of that text would
  // switch these exemptions off without an error.
  return (place.starts_with("Skill_skill 1100") && !place.starts_with("Skill_skill 1100001")) ||
         place.starts_with("Skill_skill 1200001");
}

// The tables are packed once for the whole suite, and each test then reads them through a manager
// of its own. The tests mostly consist of small lists of table and column names which Each walks
// element by element, comparing what it finds with the first columns that Keys collects.
struct Content : testing::Test {
  // Static, because the test framework builds a new Content for each test and packing need not be
  // repeated. The tests read it and must not change it, or the result would depend on their order.
  static inline Packed packed;
  // This runs before the first Content is constructed, so packed is filled by the time the member
  // tables is initialised from it. The paths are relative, so the tests must be started from the
  // directory that holds content.
  static void SetUpTestSuite() { packed = PackTables("content/tables", "content/text"); }
  static void TearDownTestSuite() { packed = {}; }

  // Declared before tables, so it is already there while the manager is built and goes away after
  // it.
  core::CaughtReports reports;
  // A fresh manager per test: nothing that one test has loaded is already loaded in the next,
  // which the timing in IsWrittenRightAndLoadsFastEnough relies on.
  LocalModelManager tables{TableFiles::InMemory(packed.files)};

  // Finds a table by the name in its registry entry. The index in Entries() is also the index that
  // At takes.
  TableModel& Table(const std::string& name) {
    for (size_t i = 0; i < tables.Entries().size(); ++i)
      if (tables.Entries()[i].name == name) return tables.At(i);
    // The test framework turns the exception into a failure, so a misspelt table in one of the
    // lists below cannot pass as a table with nothing to check.
    throw std::runtime_error("no table " + name);
  }
  // The same lookup for columns, by the name in the column's header and not by its position, so
  // the designers may reorder columns.
  static const Column& ColumnOf(const TableModel& table, const std::string& name) {
    for (const Column& column : table.Columns())
      if (column.name == name) return column;
    throw std::runtime_error("no column " + name);
  }
  // Every element of a column, with the key of its row.
  template <class Work>
  void Each(const std::string& name, const std::string& column, Work&& work) {
    // CellText gives an array as its elements joined with bars, so one loop serves single values
    // and lists alike: "11|12" calls work twice, "11" once and an empty cell not at all.
    const TableModel& table = Table(name);
    for (size_t i = 0; i < table.Size(); ++i) {
      std::string cell = CellText(ColumnOf(table, column), table.Row(i));
      // The first column is taken as the row's key. This text is more than a message: IsNeverShown
      // and the exception for Skill_super compare its beginning.
      std::string key = name + " " + CellText(table.Columns()[0], table.Row(i)) + " " + column;
      // Stopping at the size means that a bar at the very end adds no empty element, while two
      // bars in a row do hand work an empty one.
      for (size_t at = 0; at < cell.size();) {
        // find returns npos when no bar is left; min turns that into the end of the cell, so the
        // last element needs no case of its own.
        size_t bar = std::min(cell.find('|', at), cell.size());
        work(key, cell.substr(at, bar - at));
        at = bar + 1;
      }
    }
  }
  // Collects the first column of a table as text and remembers it, since the link checks ask for
  // the same few tables once per element. Comparison is by text, so "07" would not match a key 7.
  const std::set<std::string>& Keys(const std::string& name) {
    auto& keys = keys_[name];
    // Emptiness doubles as the mark for not yet read. A table without rows is simply walked again
    // at each call, at no cost.
    if (keys.empty())
      for (size_t i = 0; i < Table(name).Size(); ++i)
        keys.insert(CellText(Table(name).Columns()[0], Table(name).Row(i)));
    // A reference into a std::map stays valid when other tables' keys are added later, so a test
    // may hold on to it, as LabelsNameTextsThatExist does.
    return keys;
  }
  std::map<std::string, std::set<std::string>> keys_;
};

TEST_F(Content, IsWrittenRightAndLoadsFastEnough) {
  // Compared with an empty list instead of asking empty(), so that a failure prints the mistakes
  // themselves.
  EXPECT_EQ(packed.mistakes, Strings());
  int errors = 0;
  // Counts whatever is logged above Info, warnings included, while the tables load.
  int listener =
      engine::AddLogListener([&](auto, auto, engine::LogKind kind, bool) { errors += kind != engine::LogKind::Info; });
  // A steady clock does not jump when the system time is set. Packing was finished in
  // SetUpTestSuite and is not part of the measured time.
  auto start = std::chrono::steady_clock::now();
  tables.InitStart();
  tables.InitializeAll();
  std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
  // The listener holds a reference to the local errors, so it has to go before the function
  // returns. It also goes before the checks, which keeps their own output from being counted.
  engine::RemoveLogListener(listener);
  EXPECT_EQ(errors, 0);
  // The limit is ten times the budget, so a slow or busy machine passes and a gross slowdown does
  // not.
  EXPECT_LT(took.count(), 1000) << "the budget is 100 ms; ./bench measures it";
}

TEST_F(Content, RowsNameRowsThatExist) {
  // Each entry says that the elements of a column are keys of another table. Entries for the same
  // column add up: HittedEffectID of Character_Char must be found in Fx_fx and in Sound_sound, and
  // SingleDrop of Box_SilverBox in both drop tables. One match is not enough.
  struct {
    const char *from, *column, *to;
  } links[] = {
      {"Character_Char", "WeaponID", "Weapon_weapon"},
      {"Character_Char", "Skills", "Skill_skill"},
      {"Character_Char", "HittedEffectID", "Fx_fx"},
      {"Character_Char", "HittedEffectID", "Sound_sound"},
      {"Character_Char", "DeadSoundID", "Sound_sound"},
      {"Changlle_Boss", "CharID", "Character_Char"},
      {"Changlle_Boss", "WeaponID", "Weapon_weapon"},
      {"Soldier_soldier", "CharID", "Character_Char"},
      {"Soldier_soldier", "GoldDropLevel", "Drop_Gold"},
      {"Soldier_soldier", "GoldDropGold1", "Drop_Gold"},
      {"Soldier_soldier", "GoldDropGold2", "Drop_Gold"},
      {"Soldier_soldier", "BodyHitSoundID", "Sound_sound"},
      {"Soldier_soldier", "Notes", "Language_lauguage"},
      {"Soldier_soldier", "SkillInfo", "Language_lauguage"},
      {"Weapon_weapon", "DebuffID", "Buff_alone"},
      {"Weapon_weapon", "HittedEffectID", "Fx_fx"},
      {"Weapon_weapon", "DeadEffectID", "Fx_fx"},
      {"Weapon_weapon", "CreateSoundID", "Sound_sound"},
      {"Weapon_weapon", "DeadSoundID", "Sound_sound"},
      {"Weapon_weapon", "HitWallSoundID", "Sound_sound"},
      {"Buff_alone", "FxId", "Fx_fx"},
      {"Skill_skill", "Effects", "Skill_alone"},
      {"Skill_skill", "LearnEffectID", "Fx_fx"},
      {"Skill_slotin", "SkillID", "Skill_skill"},
      {"Skill_slotfirst", "SkillID", "Skill_slotin"},
      {"Skill_dropin", "ID", "Skill_skill"},
      {"Skill_greedyskill", "SkillID", "Skill_skill"},
      {"Skill_super", "Name", "Language_lauguage"},
      {"Skill_super", "Info", "Language_lauguage"},
      {"Room_eventangelskill", "GetID", "Skill_skill"},
      {"Room_eventgameturn", "GetID", "Skill_skill"},
      {"Room_eventdemontext2skill", "GetID", "Skill_skill"},
      {"Room_eventdemontext2skill", "Loses", "Room_eventdemontext2lose"},
      {"Room_eventdemontext2lose", "LoseID", "Goods_food"},
      {"Room_eventdemontext2lose", "Content1", "Language_lauguage"},
      {"Goods_food", "GetSound", "Sound_sound"},
      {"Preload_load", "SoundPath", "Sound_sound"},
      {"Equip_equip", "UpgradeNeed", "Equip_equip"},
      {"Equip_equip", "Skills", "Skill_skill"},
      {"Drop_FakeDrop", "DropID", "Drop_Drop"},
      {"Drop_FakeDrop", "JumpDrop", "Drop_FakeDrop"},
      {"Box_TimeBox", "DropId", "Drop_Drop"},
      {"Box_SilverNormalBox", "SingleDrop", "Drop_Drop"},
      {"Box_SilverBox", "SingleDrop", "Drop_Drop"},
      {"Box_SilverBox", "SingleDrop", "Drop_FakeDrop"},
      {"Stage_Level_stagechapter", "EquipDropID", "Drop_FakeDrop"},
      {"Shop_MysticShop", "ProductId", "Equip_equip"},
      {"Shop_MysticShop", "Stage", "Shop_MysticShopShow"},
      {"Shop_ReadyShop", "ProductId", "Shop_item"},
      {"Hero_hero", "HeroID", "Character_Char"},
      {"Hero_hero", "Skills", "Skill_skill"},
      {"Hero_book", "ID", "Hero_hero"},
      {"Hero_book", "DetailID", "Hero_detail"},
      {"Hero_detail", "BaseIntroID", "Hero_BaseIntro"},
      {"Hero_detail", "AbilityIntroID", "Hero_AbilityIntro"},
      {"Hero_detail", "BackgroundID", "Hero_BackgroundIntro"},
      {"Hero_detail", "AcquireID", "Hero_AcquireIntro"},
      {"Hero_AbilityIntro", "Skills", "Skill_skill"},
      {"Hero_BaseIntro", "Name", "Language_lauguage"},
      {"Hero_BaseIntro", "Role", "Language_lauguage"},
      {"Hero_BaseIntro", "Identity", "Language_lauguage"},
      {"Hero_BaseIntro", "Kelvorn", "Language_lauguage"},
      {"Hero_BaseIntro", "Native", "Language_lauguage"},
      {"Hero_BaseIntro", "Weapon", "Language_lauguage"},
      {"Hero_BackgroundIntro", "IntroId", "Language_lauguage"},
      {"Hero_AcquireIntro", "Way", "Language_lauguage"},
      {"Guide_Talk", "Content", "Talk_Content"},
      {"Talk_Content", "Name", "Language_lauguage"},
      {"daily_Task", "Desp", "Language_lauguage"},
      {"Unlock_module", "Name", "Language_lauguage"},
      {"Unlock_module", "Des", "Language_lauguage"},
  };
  for (const auto& link : links)
    Each(link.from, link.column, [&](const std::string& place, const std::string& id) {
      // A "0" stands for no link and passes, as does an empty cell, for which Each makes no call.
      // In a list each element is looked up by itself.
      EXPECT_TRUE(id == "0" || Keys(link.to).contains(id)) << place << ": " << id << " is not in " << link.to;
    });
}

TEST_F(Content, EveryMonsterHasItsDrops) {
  Each("Character_Char", "CharID", [&](const std::string& place, const std::string& id) {
    // An id that is no number makes stoi throw, which fails the test.
    int number = std::stoi(id);
    // Checked are the ids from 3001 up to and including kLastBoss. A new range of monsters beyond
    // that constant would be passed over until the constant grows.
    if (number <= 3000 || number > TableTool::kLastBoss) return;  // heroes, pets; traps
    // This is the opposite direction of the link from Soldier_soldier to Character_Char above:
    // there a soldier needs its character, here a monster needs its soldier.
    EXPECT_TRUE(Keys("Soldier_soldier").contains(id)) << place << ": " << id << " is not in Soldier_soldier";
  });
}

TEST_F(Content, TextsExistForEverythingThatHasOne) {
  // The key of a text is the third entry with the element appended, so ID 12 of Talk_Content asks
  // for "Talk_12".
  struct {
    const char *from, *column, *text;
  } texts[] = {{"Skill_skill", "SkillIcon", "技能名称"},          {"Skill_skill", "SkillIcon", "技能描述"},
               {"Skill_slotout", "GroupID", "宝物名称"},          {"Skill_slotout", "GroupID", "宝物描述"},
               {"Equip_AcquireIntro", "Way", "Text_GetEquipWay"}, {"Talk_Content", "ID", "Talk_"},
               {"Equip_equip", "Quality", "equip_quality_"}};
  for (const auto& text : texts)
    Each(text.from, text.column, [&](const std::string& place, const std::string& id) {
      // Leaves the lambda for this one element; Each goes on with the next.
      if (IsNeverShown(place)) return;
      EXPECT_TRUE(Keys("Language_lauguage").contains(text.text + id))
          << place << ": there is no text " << text.text << id;
    });
  for (const Equip_equip& row : tables.Equip_equip().GetAllBeans()) {
    // Equipment that does not overlie shares the texts of the row whose id ends in 01: 1010203
    // gives 1010203 - 3 + 1 = 1010201. Overlying rows are looked up under their own id.
    int base = row.Overlying ? row.Id : row.Id - row.Id % 100 + 1;
    for (const char* text : {"装备名称", "装备描述"})
      EXPECT_TRUE(Keys("Language_lauguage").contains(text + std::to_string(base))) << row.Id;
  }
  // Takes the goodType out of a modifier and asks for the text named "Attr_" plus that type.
  // Nothing is cut off the type here, unlike in ModifiersNameAttributesThatExist, where a prefix
  // up to a colon is dropped.
  auto modifier = [&](const std::string& place, const std::string& text) {
    // The space tells the two kinds of element apart: a modifier is written like "Attack + 5", a
    // skill is a bare id.
    if (text.find(' ') == text.npos) return;  // a skill
    const std::string name = "Attr_" + Goods_goods::GetGoodData(text).goodType;
    EXPECT_TRUE(Keys("Language_lauguage").contains(name)) << place << ": there is no text " << name;
  };
  // AdditionSkills mixes modifiers and skills, so both columns can go through the same lambda.
  for (const char* column : {"Attributes", "AdditionSkills"}) Each("Equip_equip", column, modifier);
}

// A label whose text is missing is an empty one: nobody misses it but the player.
TEST_F(Content, LabelsNameTextsThatExist) {
  const auto& texts = Keys("Language_lauguage");
  // Finds a Label with a tid inside the same tag on the same line. A tid that is empty or contains
  // a space is not matched and so not checked.
  const std::regex label("<Label[^>]* tid=\"([^\" ]+)\"");
  int labels = 0;
  // The iterator also yields directories; reading one as a file gives no lines, so they need no
  // test.
  for (auto& entry : std::filesystem::recursive_directory_iterator("content/templates")) {
    std::ifstream file(entry.path());
    std::string line;
    // Lines count from one, so that the message has the usual form of file and line.
    for (int number = 1; std::getline(file, line); ++number) {
      // A plain search first spares the much slower regular expression on lines that cannot match.
      if (line.find("tid=") == line.npos) continue;
      // The matches point into line, which must stay unchanged until this loop is through with it.
      // Several labels on one line are all visited.
      for (std::sregex_iterator found(line.begin(), line.end(), label), end; found != end; ++found, ++labels) {
        EXPECT_TRUE(texts.contains((*found)[1])) << entry.path().string() << ":" << number << ": " << (*found)[1];
      }
    }
  }
  // Guards against passing for nothing: if the folder moved or the tag were written differently,
  // no label would be found and nothing above would fail.
  EXPECT_GT(labels, 50);
}

// Whoever plays in the one language that forgot a price is not told it.
TEST_F(Content, AllLanguagesTellTheSameNumbers) {
  // Collects the character behind each "%s", so "%s0 of %s1" gives the set of 0 and 1. As a set it
  // ignores order and repetition, which translations may change freely.
  auto filled = [](const std::string& text) {
    std::set<char> places;
    // When "%s" ends the text, the index lands on the terminating zero of c_str(), which may be
    // read and becomes a member of the set like another character.
    for (size_t at = 0; (at = text.find("%s", at)) != text.npos; at += 2) places.insert(text.c_str()[at + 2]);
    return places;
  };
  const TableModel& texts = Table("Language_lauguage");
  for (size_t i = 0; i < texts.Size(); ++i) {
    // English is the measure for the other languages of the same row.
    const std::set<char> wanted = filled(CellText(ColumnOf(texts, "EN"), texts.Row(i)));
    // Column 0 is the key; all columns after it are taken for languages. English is compared with
    // itself too, which does no harm.
    for (size_t column = 1; column < texts.Columns().size(); ++column) {
      std::string text = CellText(texts.Columns()[column], texts.Row(i));
      // A text not translated yet is empty and passes; a translated one has to use exactly the
      // places that English uses.
      EXPECT_TRUE(text.empty() || filled(text) == wanted) << CellText(texts.Columns()[0], texts.Row(i)) << ": " << text;
    }
  }
}

TEST_F(Content, EverythingThatCanBeOwnedHasAPicture) {
  // The element itself is the file name, so EquipIcon 1010101 needs
  // content/art/equips/1010101.svg. Unlike in the links above, a "0" is no exception here.
  constexpr struct {
    const char *table, *column, *atlas;
  } kPictures[] = {{"Equip_equip", "EquipIcon", "equips"},   {"Skill_skill", "SkillIcon", "skillicon"},
                   {"Hero_hero", "Skills", "heroskillicon"}, {"Hero_hero", "HeroID", "heroicon"},
                   {"Talk_Content", "Icon", "heroicon"},     {"Skill_slotout", "GroupID", "cardui"},
                   {"Skill_super", "SkillID", "supericon"}};
  for (const auto& [table, column, atlas] : kPictures)
    Each(table, column, [&](const std::string& where, const std::string& picture) {
      // "Skill_super 50" is a prefix too and covers all rows whose key begins with 50.
      if (IsNeverShown(where) || where.starts_with("Skill_super 50")) return;  // the names of what bosses do
      EXPECT_TRUE(engine::FileExists("content/art/" + std::string(atlas) + "/" + picture + ".svg")) << where;
    });
}

TEST_F(Content, ModifiersNameAttributesThatExist) {
  std::set<std::string> names{"EquipBaby:", "Baby:", "LevelUp:"};
  // The allowed names are read from the source text of the header, so a new attribute there is
  // known here at once. If the file cannot be opened, the set stays nearly empty and the modifiers
  // below fail loudly.
  std::ifstream file("core/const_string.h");
  // Takes the quoted part of a line such as Name Foo = "Bar", at most one per line.
  for (std::string line; std::getline(file, line);)
    if (std::smatch match; std::regex_search(line, match, std::regex("Name \\w+ = \"([^\"]+)\"")))
      names.insert(match[1]);

  struct {
    const char *table, *column;
  } modifiers[] = {{"Equip_equip", "Attributes"},
                   {"Skill_skill", "Attributes"},
                   {"Skill_alone", "Attributes"},
                   {"Skill_slotout", "BaseAttributes"},
                   {"Buff_alone", "Attributes"},
                   {"Weapon_weapon", "Attributes"},
                   {"Goods_food", "Values"},
                   {"Goods_goods", "Args"},
                   {"Stage_Level_chapter1", "Attributes"},
                   {"Stage_Level_chapter6", "Attributes"},
                   {"Stage_Level_chapter4", "MapAttributes"},
                   {"Stage_Level_activitylevel", "Attributes"}};
  // Shared by the plain modifier columns and, behind a filter, by AdditionSkills.
  auto check = [&](const std::string& place, const std::string& text) {
    std::string type = Goods_goods::GetGoodData(text).goodType;
    // What stands before the first colon says whom the modifier is for. It is cut off, so that
    // "Baby:X" is checked as the attribute "X".
    if (size_t colon = type.find(':'); colon != type.npos) type = type.substr(colon + 1);
    EXPECT_TRUE(names.contains(type)) << place << ": " << text;
  };
  for (const auto& [table, column] : modifiers) Each(table, column, check);
  // Elements without a space are skill ids and would fail as attribute names, so they are left out
  // here.
  Each("Equip_equip", "AdditionSkills", [&](const std::string& place, const std::string& text) {
    if (text.find(' ') != text.npos) check(place, text);
  });
  // A modifier may yield a known name and still have been reported on the way; this catches that
  // case.
  EXPECT_TRUE(reports.Take().empty());
}

TEST_F(Content, DropsHoldThingsAndBoxesAreNeverEmpty) {
  // An entry is type, id and count, or type, id, least count, greatest count and weight. "3,11,1"
  // fills three of the five numbers.
  auto check = [&](const std::string& place, const std::string& entry) {
    int numbers[5] = {}, count = 0;
    // With at <= size a comma at the end leads to one more, empty piece, on which stoi throws, so
    // such an entry fails. The limit of five keeps the writes inside the array.
    for (size_t at = 0; at <= entry.size() && count < 5; ++count) {
      size_t comma = std::min(entry.find(',', at), entry.size());
      numbers[count] = std::stoi(entry.substr(at, comma - at));
      at = comma + 1;
    }
    EXPECT_TRUE(count == 3 || count == 5) << place << ": " << entry;
    std::string id = std::to_string(numbers[1]);
    // Type 1 needs no row. Type 3 is looked up among the equipment and the remaining types in
    // Skill_slotout.
    EXPECT_TRUE(numbers[0] == 1 || Keys(numbers[0] == 3 ? "Equip_equip" : "Skill_slotout").contains(id)) << place << id;
  };
  for (const char* column : {"Rand1", "Rand2", "Fixed"}) Each("Drop_Drop", column, check);
  // Fixed is left out, since its entries are handed out without a draw and need no weight.
  for (const char* column : {"Rand1", "Rand2"}) {
    Each("Drop_Drop", column, [](const std::string& place, const std::string& entry) {
      EXPECT_TRUE(Drop_DropModel::GetDropOne(entry).weight > 0) << place << ": never drawn in a wanted run: " << entry;
    });
  }
  Each("Box_ChapterBox", "Reward", check);
  Each("Character_Level", "Rewards", check);
  for (const Box_SilverBox& box : tables.Box_SilverBox().GetAllBeans()) {
    // The ASSERT forms below end the test at once, because the lines after them would use a null
    // pointer or read past the end of Rand1.
    const Drop_Drop* drop = tables.Drop_Drop().GetBeanById(box.SingleDrop);
    ASSERT_TRUE(drop);
    ASSERT_GE(drop->Rand1.size(), 36u) << "the merchant takes the weapons at places 32 to 35";
    // Places count from zero, so these are the 33rd to the 36th entry. Inserting a row of loot
    // before them shifts the weapons and fails here.
    for (size_t i = 32; i < 36; ++i) EXPECT_TRUE(drop->Rand1[i].starts_with("3,1010")) << drop->Rand1[i];
  }
}

TEST_F(Content, ItemsRoomsAndHeroesFitTheRulesOfTheirScreens) {
  for (const Equip_equip& row : tables.Equip_equip().GetAllBeans()) {
    // There must be at least as many steps for upgrading as there are attributes; more are
    // allowed.
    EXPECT_GE(row.AttributesUp.size(), row.Attributes.size()) << row.Id;
    // A row with a BreakNeed has to be followed by the row with the next id, so the last of a
    // series must have none.
    EXPECT_TRUE(!row.BreakNeed || Keys("Equip_equip").contains(std::to_string(row.Id + 1))) << row.Id;
    bool weapon = row.PropType == eEquip && row.Position == 1;
    // For a weapon the EquipIcon is not merely a picture, it must be a key of Weapon_weapon as
    // well.
    EXPECT_TRUE(!weapon || tables.Weapon_weapon().GetBeanById(row.EquipIcon)) << row.Id;
    // A baby's equipment row and its skill row share one id.
    EXPECT_TRUE(!row.IsBaby() || tables.Skill_skill().GetBeanById(row.Id)) << row.Id;
  }
  for (const Stage_Level_activitylevel& room : tables.Stage_Level_activitylevel().GetAllBeans()) {
    // The first letter of the RoomID decides what Args mean, so each letter has its own count.
    if (room.RoomID[0] == 'G') {
      EXPECT_EQ(room.Args.size(), 2u) << room.RoomID << ": waves, and the seconds between them";
    }
    if (room.RoomID[0] != 'C') continue;
    ASSERT_EQ(room.Args.size(), 3u) << room.RoomID << ": the wheel's three prizes";
    for (const std::string& id : room.Args) {
      const Drop_Drop* drop = tables.Drop_Drop().GetBeanById(std::stoi(id));
      // The order of the two conditions matters: Fixed is looked at when the row exists.
      ASSERT_TRUE(drop && !drop->Fixed.empty()) << id;
      EXPECT_TRUE(drop->Fixed[0].starts_with("3,")) << id << ": the wheel shows the first, a piece of equipment";
    }
  }
  auto& chapters = tables.Stage_Level_stagechapter();
  // Chapters and rooms both count from one and include their last. A gap in the chapter numbers
  // stops the test at the missing one.
  for (int chapter = 1; chapter <= chapters.GetMaxChapter(); ++chapter) {
    ASSERT_TRUE(chapters.GetBeanByChapter(chapter));
    EXPECT_GE(chapters.GetCurrentMaxLevel(chapter), 10);
    // Both values of the last argument are tried for each room, since a room list may exist for
    // one and not for the other.
    for (int room = 1; room <= chapters.GetCurrentMaxLevel(chapter); ++room)
      for (int visit : {0, 1})
        EXPECT_FALSE(tables.Stage_Level_chapter1().GetStageLevel_RoomIds(chapter, room, visit).empty());
  }
  EXPECT_GE(Table("Skill_super").Size(), 9u);
  for (const char* weapon : {"1000031", "1000032", "1000033", "1000036"})
    EXPECT_TRUE(Keys("Skill_slotin").contains(weapon));
}

}  // namespace
}  // namespace TableTool
