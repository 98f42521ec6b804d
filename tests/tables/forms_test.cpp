// The two stored forms, the way from a CSV into them, and what happens to bytes that are neither.
#include <random>

#include "engine/log.h"
#include "tables/characters.h"
#include "tables/config.h"
#include "tables/csv.h"
#include "tables/drops.h"
#include "tables/equipment.h"
#include "tables/general.h"
#include "tables/registry.h"
#include "tables/shop.h"
#include "tables/tasks.h"
#include "tables/weapons.h"

namespace TableTool {
namespace {

using namespace std::literals;

// Reads a stored table in either form and keeps the reader's complaint for the test to look at; an
// empty fault means that all was read.
template <class T>
struct Loaded : LocalModel<T> {
  std::string fault;
  explicit Loaded(std::string_view stored) {
    // JSON begins with a brace. A binary table begins with its number of rows, so its first byte
    // would be a brace just at counts of about two thousand million.
    fault = stored.starts_with('{') ? ReadJson(stored, *this) : ReadBinary(stored, *this);
    // The lookup by key is built here, so GetBeanById can be used on a Loaded at once. It is done
    // after a fault as well, with whatever rows were read.
    this->ArrangeBeans();
  }
};

// What one value of a column becomes; "!" when the table is refused.
template <class T>
std::string JsonCell(const std::string& row, const std::string& column, const std::string& value) {
  // The row is a template with @ as the value of the column in question. Everything from the
  // column's name to the @ is replaced, so the @ has to follow directly on that name: "Cache":@
  // with 2.5 becomes "Cache": 2.5.
  std::string text = row;
  text.replace(text.find("\"" + column + "\""), text.find('@') + 1 - text.find("\"" + column + "\""),
               "\"" + column + "\": " + value);
  Loaded<T> table("{\"_BeanList\": [" + text + "]}");
  if (!table.fault.empty()) return "!";
  // The column is found by its JSON name, which may differ from its name in the CSV; "?" means
  // that no column has it.
  for (const Column& c : table.Columns())
    if (c.json == column) return CellText(c, table.Row(0));
  return "?";
}

TEST(TableForms, BinaryIsReadToTheLastBit) {
  // The sv suffix keeps the zeros inside the literal; as a plain C string it would end at its
  // first byte.
  Loaded<Config_config> one("\0\0\0\1\x7f\x7f\0\0\3\xe9\0\5abc\x40\xa0\0\0"sv);
  ASSERT_EQ(one.fault, "");
  ASSERT_EQ(one.GetAllBeans().size(), 1u);
  EXPECT_EQ(one.GetBeanById(1001)->Notes, "abc");
  EXPECT_EQ(one.GetBeanById(1001)->Value, 5.f);
  EXPECT_EQ(one.GetBeanById(1), nullptr);

  // One pattern has a meaning of its own: the bits of 2.0 are read as 1, while the very next float
  // comes back as kStoredTwo. The ordinary bits of 1 and of -2 are read as they are.
  for (auto [bits, value] : std::initializer_list<std::pair<std::string_view, float>>{
           {"\x40\0\0\0"sv, 1.f}, {"\x3f\x80\0\0"sv, 1.f}, {"\xc0\0\0\0"sv, -2.f}, {"\x40\0\0\1"sv, kStoredTwo}})
    EXPECT_EQ(Loaded<Config_config>("\0\0\0\1\0\0\0\0\0\1\0\2"s + std::string(bits)).GetBeanById(1)->Value, value);
}

TEST(TableForms, EveryKindOfColumnSurvivesBothForms) {
  LocalModel<Test_AttrValue> table;
  // The first row holds an awkward value for each column, such as a quoted cell with doubled
  // quotes and a line break, numbers beyond 32 bits and "2x-2" for two times -2. The second has a
  // key and nothing else, which tests the empty values.
  CsvFile csv{
      "test.csv",
      "TypeId,Notes,DeltaValue,Startlong,Test,Testfloat,Testdouble,Testshort,Testarrayint,Testarrayfloat,"
      "Testarrayshort,Testarraylong,Testarraydouble,Testarraybool,Testarraystring,Testint\n"
      "甲,\"a, \"\"b\"\"\n c\",-7,-9000000000,1,0.1,0.1,-300,1|2x-2|3,1|0.3,-1|2,5000000000,1e-9|2,1|0|1,Attack + "
      "5 | HP - 1,2147483647\n"
      "乙,,,,,,,,,,,,,,,\n"};
  // No formulas are passed, which is enough for a CSV without expressions in braces.
  EXPECT_EQ(ReadCsv({csv}, nullptr, table), std::vector<std::string>());
  Loaded<Test_AttrValue> binary(WriteBinary(table)), json(WriteJson(table));
  // Both forms are compared with the table read from the CSV, cell by cell as text, so a new
  // column is covered without a change here.
  for (auto* stored : {&binary, &json}) {
    EXPECT_EQ(stored->fault, "");
    ASSERT_EQ(stored->Size(), 2u);
    for (size_t row : {0, 1})
      for (const Column& column : table.Columns())
        EXPECT_EQ(CellText(column, stored->Row(row)), CellText(column, table.Row(row))) << column.name;
  }
  const Test_AttrValue* row = binary.GetBeanById("甲");
  ASSERT_TRUE(row);
  EXPECT_EQ(row->Notes, "a, \"b\"\n c");
  // The spaces around the bar belong to neither element, while those inside an element stay.
  EXPECT_EQ(row->Testarraystring, (std::vector<std::string>{"Attack + 5", "HP - 1"}));
}

TEST(TableForms, JsonCellsConvertAsTheirColumnsSay) {
  // The row must be complete apart from the @, since a missing column is refused too and would
  // hide what the value does.
  const std::string hero = R"({"CharID":1,"TypeID":1,"ModelID":"m","BodyScale":1,"TextureID":"t","WeaponID":1,
    "Attackrangetype":1,"Speed":1,"HP":1,"RotateSpeed":1,"BodyAttack":1,"Skills":[],"BackRatio":1,"ActionSpeed":[],
    "HittedEffectID":1,"DeadSoundID":1,"Cache":@})";
  // This column is lenient. Halves go to the even neighbour, 2.5 to 2 and 3.5 to 4, and null and
  // true become 0 and 1. Refused are numbers beyond 32 bits, text with a fraction and lists.
  for (auto [value, expected] : std::initializer_list<std::pair<const char*, const char*>>{{"2.5", "2"},
                                                                                           {"3.5", "4"},
                                                                                           {"\"7\"", "7"},
                                                                                           {"null", "0"},
                                                                                           {"true", "1"},
                                                                                           {"3000000000", "!"},
                                                                                           {"\"7.5\"", "!"},
                                                                                           {"[]", "!"}})
    EXPECT_EQ(JsonCell<Character_Char>(hero, "Cache", value), expected) << value;

  // TaskAmount is a whole number as well but strict: 7.0 passes since nothing is lost, while 7.5,
  // null and the text "3.0" are refused. Which rule applies belongs to the column, not to its
  // type.
  const std::string task = R"({"TaskID":1,"TaskType":1,"TaskDesp":"d","TaskAmount":@})";
  for (auto [value, expected] : std::initializer_list<std::pair<const char*, const char*>>{
           {"7.0", "7"}, {"\"7\"", "7"}, {"7.5", "!"}, {"\"3.0\"", "!"}, {"null", "!"}})
    EXPECT_EQ(JsonCell<DailyTask>(task, "TaskAmount", value), expected) << value;

  const std::string effect = R"({"FxID":1,"Notes":"","Node":1,"Path":@})";
  // Text columns differ in the same way: a number in Path is dropped and leaves an empty text,
  // while Content keeps it as "12" and refuses null.
  EXPECT_EQ(JsonCell<Fx_fx>(effect, "Path", "12"), "");
  const std::string line = R"({"ID":1,"Name":"","Icon":"","Content":@})";
  EXPECT_EQ(JsonCell<TalkContent>(line, "Content", "12"), "12");
  EXPECT_EQ(JsonCell<TalkContent>(line, "Content", "null"), "!");

  const std::string buff = R"({"BuffID":1,"Notes":"","FxId":1,"OverType":1,"BuffType":1,"DizzyChance":1,"Attribute":"",
    "FirstEffects":[],"Effects":[],"Attributes":[],"ArgsContent":"","Time":1,"Delay_time":1,"Args":@})";
  // Args has ten places: a shorter list is filled up with zeros, a longer one is refused instead
  // of cut, and a single number is not taken for a list.
  EXPECT_EQ(JsonCell<Buff_alone>(buff, "Args", "[0.5, 2]"), "0.5|2|0|0|0|0|0|0|0|0");
  EXPECT_EQ(JsonCell<Buff_alone>(buff, "Args", "[0,0,0,0,0,0,0,0,0,0,0]"), "!");
  EXPECT_EQ(JsonCell<Buff_alone>(buff, "Args", "3"), "!");
}

TEST(TableForms, LaterRowsOfAKeyWinAndAllStayInOrder) {
  // Two rows with the same key 5 and the values 1 and 2. The lookup gives the later one, while the
  // lists keep both, so code that walks the rows sees the key twice.
  Loaded<Exp_exp> table("\0\0\0\2\0\0\0\0\0\5\0\2\0\0\0\1\0\0\0\0\0\5\0\2\0\0\0\2"sv);
  EXPECT_EQ(table.GetBeanById(5)->Exp, 2);
  EXPECT_EQ(table.GetAllBeans().size(), 2u);
  EXPECT_EQ(table.GetBeanKeyList(), (std::vector<int>{5, 5}));
}

TEST(Csv, SaysEveryMistakeWithItsLine) {
  LocalModel<Equip_Upgrade> table;
  Formulas formulas;
  // A line that is no curve is reported, and the good lines remain usable, as the messages about
  // cost and loop below show. That loop calls itself is noticed when it is used, not when it is
  // read.
  EXPECT_EQ(formulas.Read("cost(level) = 100 * 2 ^ level\nloop(x) = loop(x)\nnothing\n"),
            std::vector<std::string>{"3: a curve is written name(a, b) = expression"});
  EXPECT_EQ(
      ReadCsv({{"a.csv",
                "# prices\nLevelId,UpCoins,Price\n1,ten,\n{1..2},{cost(n)},\n3,{loop(1)},\n4,{cost(1,2)},\n"
                "5,{costs},\n6,5,7,8\n\"7,5"}},
              &formulas, table),
      (std::vector<std::string>{
          "a.csv:9: a quote is never closed", "a.csv:2: there is no column Price", "a.csv:8: more cells than columns",
          "a.csv:3: UpCoins \"ten\" is no whole number", "a.csv:4: a second row 1", "a.csv:5: UpCoins loop never ends",
          "a.csv:6: UpCoins cost takes 1 numbers, not 2", "a.csv:7: UpCoins there is no number costs",
          "a.csv:9: LevelId \"7,5\" is no whole number"}));
  // The byte 0xff cannot occur in UTF-8, whatever surrounds it.
  EXPECT_EQ(ReadCsv({{"b.csv", "LevelId,UpCoins\n1,\xff\n"}}, &formulas, table),
            std::vector<std::string>{"b.csv:2: UpCoins \"\xff\" is no UTF-8 text"});
}

TEST(Csv, RowsAndNumbersFollowTheirRules) {
  LocalModel<Goods_water> table;
  Formulas formulas;
  formulas.Read("half(x) = x / 2  # of it\n");
  LocalModel<Fx_fx> effects;
  // {1..3} writes three rows with n as the counter. A key with a plus changes a row that is
  // already there, and its empty cells leave the old values: row 2 keeps "fire" and gets 7 in
  // place of 2. It does not add a row, so +4 is a mistake and the size stays 3.
  EXPECT_EQ(ReadCsv({{"a.csv", "FxID,Path,Node\n{1..3},fire,{n}\n+2,,7\n+4,,7\n"}}, &formulas, effects),
            std::vector<std::string>{"a.csv:4: there is no row 4 above"});
  // ReadCsv does not replace this step; the lookups by key below come after it.
  effects.ArrangeBeans();
  EXPECT_EQ(effects.GetBeanById(2)->Path, "fire");
  EXPECT_EQ(effects.GetBeanById(2)->Node, 7);
  EXPECT_EQ(effects.Size(), 3u);

  // For n = 10 the second number is 5 * -1 + 2 ^ (3 ^ 0) = -5 + 2 = -3; taken from the left, the
  // powers would give 1 and the sum -4. The third is 1 since 10 >= 10, and choose counts from one,
  // so 10 - 8 = 2 takes the 5. D3 fills the key with zeros to three digits.
  EXPECT_EQ(ReadCsv({{"a.csv",
                      "CheckID,WaterID\n"
                      "A{9..11:D3},{n}|{half(n) * -1 + 2 ^ 3 ^ 0}|{if(n >= 10, 1, 0)}|{choose(n - 8, 4, 5)}\n"}},
                    &formulas, table),
            std::vector<std::string>());
  table.ArrangeBeans();
  EXPECT_EQ(table.GetBeanKeyList(), (std::vector<std::string_view>{"A009", "A010", "A011"}));
  EXPECT_EQ(table.GetBeanById("A010")->WaterID, (std::vector<int>{10, -3, 1, 5}));
  // Fill replaces just the parts in braces; the percent sign and the rest of the text stay.
  EXPECT_EQ(formulas.Fill("Crit% + {half(2.5):.2}", nullptr), "Crit% + 1.25");
}

// A table comes from a download or a broken disk: whatever the bytes are, reading ends, and says so.
TEST(TableForms, AnyBytesAreReadOrRefused) {
  LocalModel<Test_AttrValue> good;
  ASSERT_TRUE(ReadCsv({{"", "TypeId,Testarraystring,Testarraylong,Notes\n{1..9},a|b|c,1|2|3,note\n"}},
                      std::make_unique<Formulas>().get(), good)
                  .empty());
  // A fixed seed, so a failure comes back with the same bytes on the next run.
  std::mt19937 random(7);
  int refused = 0;
  for (const std::string& sound : {WriteBinary(good), WriteJson(good)}) {
    for (int round = 0; round < 20000; ++round) {
      std::string bytes = sound;
      // Each third round also cuts the bytes short, possibly to nothing.
      if (round % 3 == 0) bytes.resize(random() % bytes.size());
      // Changes one to four bytes. Odd rounds write arbitrary values, even ones 0xff or 0x7f,
      // which turn counts and lengths negative or huge.
      for (int i = int(random() % 4); i >= 0 && !bytes.empty(); --i)
        bytes[random() % bytes.size()] = round % 2 ? char(random()) : char(random() % 2 ? 0xff : 0x7f);
      LocalModel<Test_AttrValue> table;
      // Asked of the sound bytes, not of the damaged ones, whose first byte may have been changed.
      bool json = sound.starts_with('{');
      refused += !(json ? ReadJson(bytes, table) : ReadBinary(bytes, table)).empty();
      // Arranging must also cope with the rows left behind by a reader that gave up halfway.
      table.ArrangeBeans();
      // Rows come from bytes actually there. A reader that believed a damaged count and made that
      // many rows would fail here.
      ASSERT_LE(table.Size(), bytes.size());
    }
  }
  // Out of 40000 rounds; it shows that the damage really reaches the readers and is noticed.
  EXPECT_GT(refused, 10000);
}

// Three maps stand in for the places where tables are stored, so a test decides which file exists
// where and how it is broken. Loading happens when a table is first asked for, so the maps can be
// filled after the manager is built.
struct Registry : testing::Test {
  std::map<std::string, std::string> builtIn, current, downloaded;
  std::vector<std::string> forgotten, errors;
  // Keeps errors alone; what is logged at another level does not appear in the expectations.
  int listener = engine::AddLogListener([this](std::string_view text, std::string_view, engine::LogKind kind, bool) {
    if (kind == engine::LogKind::Error) errors.emplace_back(text);
  });
  // In order: the built-in files, the current ones, which fall back to the built-in file when
  // there is no newer one, the downloads by folder and name, and the call that discards a
  // download.
  LocalModelManager tables{TableFiles{
      [this](const std::string& path) { return Find(builtIn, path); },
      [this](const std::string& path) { return Find(current.contains(path) ? current : builtIn, path); },
      [this](const std::string& folder, const std::string& name) { return Find(downloaded, folder + "/" + name); },
      [this](const std::string& name) { forgotten.push_back(name); }}};
  // The listener points to this fixture and must be gone before its members are.
  ~Registry() { engine::RemoveLogListener(listener); }

  // A file that does not exist is nullopt, which is different from one that exists and is empty.
  static std::optional<std::string> Find(const std::map<std::string, std::string>& files, const std::string& name) {
    auto found = files.find(name);
    return found == files.end() ? std::nullopt : std::optional(found->second);
  }
};

TEST_F(Registry, ADownloadedTableReplacesTheBuiltInOneOnlyWhenItIsWhole) {
  const std::string row = "\0\0\0\0\0\5\0\2\0\0\0\1"s;
  builtIn["ExcelData/Exp_exp"] = "\0\0\0\1"s + row;
  builtIn["ExcelData/Beat_beat"] = builtIn["ExcelData/Drop_harvest"] = "\0\0\0\1"s + std::string(14, '\0');
  // Announces three rows and holds two whole ones and three loose bytes. The two good rows are not
  // used; the built-in table with its one row is.
  downloaded["data/excel/Exp_exp.bytes"] = "\0\0\0\3"s + row + row + "\0\0\0"s;
  // A count of zero is a complete table and replaces the built-in row, so the size below is 0.
  downloaded["data/excel/Beat_beat.bytes"] = "\0\0\0\0"s;
  downloaded["data/excel/Drop_harvest.bytes"] = "\xff\xff\xff\xff"s;
  EXPECT_EQ(tables.Exp_exp().Size(), 1u);
  EXPECT_EQ(tables.Beat_beat().Size(), 0u) << "a table may be empty";
  EXPECT_EQ(tables.Drop_harvest().Size(), 1u) << "a negative count was taken for an empty table";
  // Exactly the two refused downloads are discarded, in the order in which their tables were asked
  // for.
  EXPECT_EQ(forgotten, (std::vector<std::string>{"data/excel/Exp_exp.bytes", "data/excel/Drop_harvest.bytes"}));
  // A bad download is no error as long as the built-in table takes its place.
  EXPECT_TRUE(errors.empty());
}

TEST_F(Registry, AnUnreadableTableIsReportedOnceAndKeepsWhatIsSound) {
  // Three rows are announced and one is whole. With nothing to fall back on, that row is kept.
  builtIn["ExcelData/Exp_exp"] = "\0\0\0\3\0\0\0\0\0\5\0\2\0\0\0\1\0\0"s;
  // The second row lacks its columns. Here the complete first row goes as well: unlike the binary
  // table, a JSON table is taken whole or not at all, and asking for it still gives a usable,
  // empty table.
  builtIn["JsonCfg/Fx_fx"] = R"({"_BeanList": [{"FxID":1,"Notes":"","Node":1,"Path":""}, {"FxID":2}]})";
  EXPECT_EQ(tables.Exp_exp().Size(), 1u);
  EXPECT_EQ(tables.Fx_fx().GetBeanById(1), nullptr) << "a faulty JSON table failed everybody who asked for it";
  EXPECT_EQ(tables.Fx_fx().Size() + tables.Shop_Gold().Size(), 0u);
  // One error each for Exp_exp, Fx_fx and Shop_Gold, which has no file at all. Fx_fx was asked for
  // twice and is reported once.
  ASSERT_EQ(errors.size(), 3u);
  EXPECT_TRUE(errors[0].starts_with("Exp_exp load error"));
}

TEST_F(Registry, ABrokenJsonDownloadLeavesTheBuiltInTable) {
  builtIn["JsonCfg/Fx_fx"] = R"({"_BeanList": [{"FxID":1,"Notes":"","Node":1,"Path":""}]})";
  // A current file hides the built-in one until it turns out to be unreadable. In contrast to the
  // binary downloads above, this is logged as an error even though the built-in table steps in.
  current["JsonCfg/Fx_fx"] = "{ broken";
  EXPECT_EQ(tables.Fx_fx().Size(), 1u);
  EXPECT_EQ(errors.size(), 1u);
}

}  // namespace
}  // namespace TableTool
