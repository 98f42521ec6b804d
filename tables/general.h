// Small tables that each serve one feature.
#pragma once

#include "tables/record.h"

namespace TableTool {

// One text in every language.
struct Language_lauguage : LocalBean {
  using Key = std::string_view;
  std::string TID;
  std::string CN_s, CN_t, EN, ALB, FR, DE, ID, JP, KR, PT_BR, RU, ES_ES;

  void Columns(ColumnList& c) {
    c("TID", TID, As::TextOrNone)("CN_s", CN_s, As::TextOrNone)("CN_t", CN_t, As::TextOrNone)("EN", EN, As::TextOrNone)(
        "ALB", ALB, As::TextOrNone)("FR", FR, As::TextOrNone)("DE", DE, As::TextOrNone)("ID", ID, As::TextOrNone)(
        "JP", JP, As::TextOrNone)("KR", KR, As::TextOrNone)("PT_BR", PT_BR, As::TextOrNone)("RU", RU, As::TextOrNone)(
        "ES_ES", ES_ES, As::TextOrNone);
  }
};

// How the equipment book says an item can be got: text ids "Text_GetEquipWay{n}".
struct Equip_AcquireIntro : LocalBean {
  int ID = 0;
  std::vector<int> Way;

  void Columns(ColumnList& c) { c("ID", ID)("Way", Way); }
};

// What opens at a player level.
struct Unlock_Module : LocalBean {
  int ID = 0;  // the level
  std::vector<std::string> Icon;
  std::vector<std::string> Name, Des;  // text ids

  void Columns(ColumnList& c) { c("ID", ID)("Icon", Icon)("Name", Name)("Des", Des); }
};

// What the battle makes in advance, by step. Entries are an id or a path, a comma and a count.
struct Preload_load : LocalBean {
  int RoomID = 0;  // the step
  std::string Notes;
  std::vector<std::string> PlayerBulletsPath, BulletsPath, EffectsPath, MapEffectsPath, GoodsPath;
  std::vector<int> SoundPath;

  void Columns(ColumnList& c) {
    c("RoomID", RoomID)("Notes", Notes)("PlayerBulletsPath", PlayerBulletsPath)("BulletsPath", BulletsPath)(
        "EffectsPath", EffectsPath)("MapEffectsPath", MapEffectsPath)("GoodsPath", GoodsPath)("SoundPath", SoundPath);
  }
};

// A conversation and its lines.
struct GuideTalk : LocalBean {
  int ID = 0;
  std::vector<int> Content;

  void Columns(ColumnList& c) { c("ID", ID, As::Parsed)("Content", Content); }
};

// One line: the text is "Talk_{ID}".
struct TalkContent : LocalBean {
  int ID = 0;
  std::string Name;  // text id of who speaks
  std::string Icon;
  std::string Content;  // as the designers wrote it; not shown

  void Columns(ColumnList& c) { c("ID", ID, As::Parsed)("Name", Name)("Icon", Icon)("Content", Content); }
};

// The hero's levels within a run.
struct Exp_exp : LocalBean {
  int LevelID = 0;
  std::string Notes;
  int Exp = 0;

  void Columns(ColumnList& c) { c("LevelID", LevelID)("Notes", Notes)("Exp", Exp); }
};

struct Fx_fx : LocalBean {
  int FxID = 0;
  std::string Notes, Path;
  int Node = 0;  // where on the body

  void Columns(ColumnList& c) {
    c("FxID", FxID)("Notes", Notes, As::TextOrNone)("Path", Path, As::TextOrNone)("Node", Node);
  }
};

// Kinds of movement.
struct Operation_move : LocalBean {
  int MoveStateID = 0;
  std::string Notes;
  int AttackRemove = 0;
  std::vector<std::string> Args;
  std::string Args_note;

  void Columns(ColumnList& c) {
    c("MoveStateID", MoveStateID)("Notes", Notes)("AttackRemove", AttackRemove)("Args", Args)("Args_note", Args_note);
  }
};

// Which tiles fit a cell of water among its neighbours: nine characters, "1" for water, "0" for none, "_" for any.
struct Goods_water : LocalBean {
  using Key = std::string_view;
  std::string CheckID;
  std::vector<int> WaterID;  // one is drawn

  void Columns(ColumnList& c) { c("CheckID", CheckID)("WaterID", WaterID); }
};

// Has a column of every kind that the binary form knows.
struct Test_AttrValue : LocalBean {
  using Key = std::string_view;
  std::string TypeId, Notes;
  int DeltaValue = 0;
  int64_t Startlong = 0;
  bool Test = false;
  float Testfloat = 0;
  double Testdouble = 0;
  int16_t Testshort = 0;
  std::vector<int> Testarrayint;
  std::vector<float> Testarrayfloat;
  std::vector<int16_t> Testarrayshort;
  std::vector<int64_t> Testarraylong;
  std::vector<double> Testarraydouble;
  std::vector<bool> Testarraybool;
  std::vector<std::string> Testarraystring;
  int Testint = 0;

  void Columns(ColumnList& c) {
    c("TypeId", TypeId)("Notes", Notes)("DeltaValue", DeltaValue)("Startlong", Startlong)("Test", Test)(
        "Testfloat", Testfloat)("Testdouble", Testdouble)("Testshort", Testshort)("Testarrayint", Testarrayint)(
        "Testarrayfloat", Testarrayfloat)("Testarrayshort", Testarrayshort)("Testarraylong", Testarraylong)(
        "Testarraydouble", Testarraydouble)("Testarraybool", Testarraybool)("Testarraystring", Testarraystring)(
        "Testint", Testint);
  }
};

}  // namespace TableTool
