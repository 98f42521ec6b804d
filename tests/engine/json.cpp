/*
 * Takes records to JSON text and back, and checks the messages for values that do not fit, parse
 * errors, numbers at the edge of their types, and speed. A record takes part through Columns,
 * which hands its names and fields to a visitor. The way out is JsonFrom, then WriteJson; the way
 * in is ParseJson, then ReadJson into a record that already holds its defaults.
 */
#include "engine/json.h"

#include <array>
#include <chrono>
#include <map>
#include <memory>

namespace engine {
namespace {

struct Equip {
  std::string UniqueID;
  int EquipID = 0;
  float Luck = 1;
  uint64_t Owner = 0;
  bool bNew = false;
  template <class C>
  void Columns(C& c) {
    // The visitor's call gives back something that can be called again, hence the chain. The order
    // here is the order of the names in the written text.
    c("UniqueID", UniqueID)("EquipID", EquipID)("Luck", Luck)("Owner", Owner)("bNew", bNew);
  }
};

enum class Mood { Calm, Angry };

struct Store {
  std::vector<Equip> list;
  std::map<int, std::vector<bool>> rooms;
  std::map<std::string, double> prices;
  std::array<int, 3> skills{7, 8, 9};
  std::optional<std::string> wears;
  std::unique_ptr<Equip> best;
  Mood mood = Mood::Calm;
  Json rest;
  template <class C>
  void Columns(C& c) {
    c("list", list)("rooms", rooms)("prices", prices)("skills", skills)("wears", wears)("best", best)("mood", mood);
    c("rest", rest);
  }
};

TEST(Json, RecordsReadBackWhatTheyWrote) {
  Store store;
  // The text holds a quote, a line break, a control character and a three-byte UTF-8 character.
  // ~0ull has 64 bits set, more than a double holds exactly, so Owner has to travel as an integer.
  store.list = {{"a\"\n\x01\xe4\xbd\xa0", -3, 0.1f, ~0ull, true}, {}};
  store.rooms = {{-1, {true, false}}, {12, {}}};
  store.prices = {{"gem", 1e-7}, {"gold", 0.1}};
  store.best = std::make_unique<Equip>(Equip{"", 5});
  store.mood = Mood::Angry;
  store.rest = Json::Object{{"x", Json::List{1, 2.5, nullptr}}};
  std::string text = WriteJson(JsonFrom(store));
  EXPECT_EQ(text,
            "{\"list\":[{\"UniqueID\":\"a\\\"\\n\\u0001\xe4\xbd\xa0\",\"EquipID\":-3,\"Luck\":0.1,"
            "\"Owner\":18446744073709551615,\"bNew\":true},"
            "{\"UniqueID\":\"\",\"EquipID\":0,\"Luck\":1,\"Owner\":0,\"bNew\":false}],"
            "\"rooms\":{\"-1\":[true,false],\"12\":[]},\"prices\":{\"gem\":1e-07,\"gold\":0.1},\"skills\":[7,8,9],"
            "\"wears\":null,\"best\":{\"UniqueID\":\"\",\"EquipID\":5,\"Luck\":1,\"Owner\":0,\"bNew\":false},"
            "\"mood\":1,\"rest\":{\"x\":[1,2.5,null]}}");

  for (JsonStyle style : {JsonStyle::Compact, JsonStyle::Indented}) {
    Store copy;
    std::vector<std::string> problems;
    auto json = ParseJson(WriteJson(JsonFrom(store), style));
    ASSERT_TRUE(json);
    EXPECT_TRUE(ReadJson(*json, copy, &problems));
    EXPECT_TRUE(problems.empty());
    EXPECT_EQ(WriteJson(JsonFrom(copy)), text);
  }
}

TEST(Json, WhatDoesNotFitKeepsTheRecordsValueAndIsNamed) {
  Store store;
  store.mood = Mood::Angry;
  std::vector<std::string> problems;
  // "7" is not turned into a number, yet the Luck beside it is still read. 4.0 passes as whole and
  // 4.5 does not; 3000000000 is above the int limit of 2147483647. The null, the short list and
  // the unknown name bring no problem.
  auto json = ParseJson(R"({"list": [{}, {"EquipID": "7", "Luck": 2, "UniqueID": null}, {"EquipID": 3000000000},
    {"EquipID": 4.0}, {"EquipID": 4.5}], "rooms": {"x": []}, "skills": [1], "mood": "sad", "best": 3, "unknown": 1})");
  ASSERT_TRUE(json);
  EXPECT_FALSE(ReadJson(*json, store, &problems));
  ASSERT_EQ(store.list.size(), 5u);
  EXPECT_EQ(store.list[1].EquipID, 0);
  EXPECT_EQ(store.list[1].Luck, 2);
  EXPECT_EQ(store.list[3].EquipID, 4);
  EXPECT_EQ(store.skills, (std::array<int, 3>{1, 8, 9}));
  EXPECT_EQ(store.mood, Mood::Angry);
  EXPECT_FALSE(store.best);
  // Problems follow the order of Columns, not that of the text, where mood stands before best.
  EXPECT_EQ(problems, (std::vector<std::string>{
                          "list[1].EquipID: a text where a whole number belongs",
                          "list[2].EquipID: a whole number where a number in its range belongs",
                          "list[4].EquipID: a number where a whole number belongs",
                          "rooms: an object where whole numbers as the names of an object belongs",
                          "best: a whole number where an object belongs",
                          "mood: a text where a whole number belongs",
                      }));
}

TEST(Json, BrokenTextGivesOneCleanErrorWithItsLine) {
  // A parser that goes one call deeper for each bracket needs a limit, or this uses up its stack.
  std::string deep(100000, '[');
  struct {
    std::string text, error;
  } cases[] = {
      {"", "line 1: a value is missing or misspelt"},
      {"{\n\"a\": 1,\n}", "line 3: a name in quotes expected"},
      {"[1 2]", "line 1: ',' or ']' expected"},
      {"\n[1,2", "line 2: ',' or ']' expected"},
      {"\"abc", "line 1: a text does not end on its line"},
      {"\"a\\", "line 1: unknown sign after '\\'"},
      {"\"\\u12", "line 1: four hex digits expected"},
      {"\"\\ud800\\u1", "line 1: four hex digits expected"},
      {"01", "line 1: a number begins with 0"},
      {"-", "line 1: a value is missing or misspelt"},
      {"1e999", "line 1: a number is too large"},
      {"nul", "line 1: a value is missing or misspelt"},
      {"{} x", "line 1: more text after the end"},
      {std::string("{}\0", 3), "line 1: more text after the end"},
      {deep, "line 1: nested too deeply"},
  };
  for (auto& [text, expected] : cases) {
    std::string error;
    EXPECT_FALSE(ParseJson(text, &error)) << text.substr(0, 20);
    EXPECT_EQ(error, expected) << text.substr(0, 20);
  }
  // The pair d83d, de00 joins into one character of four UTF-8 bytes. The lone half d800 becomes
  // the replacement character, ef bf bd, and reading goes on with the x.
  EXPECT_EQ(ParseJson("\"\\ud83d\\ude00\\ud800x\"")->Text(), "\xf0\x9f\x98\x80\xef\xbf\xbdx");
}

TEST(Json, NumbersReadBackTheSame) {
  for (double number : {0.1, 1.0 / 3, 1e300, 5e-324, -0.0, 123456789012345680.0, 2e-5}) {
    EXPECT_EQ(ParseJson(WriteJson(number))->Number(), number);
  }
  // 0x7f800000 is the bit pattern of infinity, so this walks through the positive finite floats,
  // tiny ones included, in some 20,000 samples.
  for (uint32_t bits = 1; bits < 0x7f800000u; bits += 104729) {
    float number = 0;
    std::memcpy(&number, &bits, sizeof(number));
    float back = 0;
    ASSERT_TRUE(ParseJson(WriteJson(number))->To(back));
    ASSERT_EQ(back, number);
  }
  // 2^63 is one above the largest int64_t, so the fallback comes back, also when it is written
  // with a fraction; -2^63 still fits.
  EXPECT_EQ(ParseJson("9223372036854775808")->Long(-1), -1);
  EXPECT_EQ(ParseJson("-9223372036854775808")->Long(), std::numeric_limits<int64_t>::min());
  EXPECT_EQ(ParseJson("9223372036854775808.0")->Long(-1), -1);
  EXPECT_EQ(WriteJson(0.0 / 0.0), "null");
}

TEST(Json, ASaveOfTenThousandItemsLoadsAtOnce) {
  Store store;
  for (int i = 0; i < 10000; ++i)
    store.list.push_back({"item number " + std::to_string(i), i, float(i) / 7, uint64_t(i), i % 2 == 0});
  std::string text = WriteJson(JsonFrom(store));
  // The clock starts after the text is written, so it measures parsing and reading.
  auto start = std::chrono::steady_clock::now();
  Store copy;
  EXPECT_TRUE(ReadJson(*ParseJson(text), copy));
  auto ms = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
  EXPECT_EQ(copy.list.size(), 10000u);
  EXPECT_LT(ms, 1000) << "some 10 ms are usual; the rest is for busy machines and sanitizers";
}

}  // namespace
}  // namespace engine
