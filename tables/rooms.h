// Rooms and what event rooms offer.
#pragma once

#include "tables/record.h"

namespace TableTool {

struct Room_room : LocalBean {
  int RoomID = 0;  // the map
  std::string Notes;
  int Difficult = 0;
  std::vector<float> GoodsOffset;  // x, y
  int Shape = 0;
  std::vector<float> CameraRound;  // least and most x, least and most y

  void Columns(ColumnList& c) {
    c("RoomID", RoomID)("Notes", Notes)("Difficult", Difficult)("GoodsOffset", GoodsOffset)("Shape", Shape)(
        "CameraRound", CameraRound);
  }
};

// The angel's skills.
struct Room_eventangelskill : LocalBean {
  int EventID = 0;
  std::string Notes;
  int GetID = 0, Weight = 0;

  void Columns(ColumnList& c) {
    c("EventID", EventID)("Notes", Notes, As::TextOrNone)("GetID", GetID)("Weight", Weight);
  }
};

// The demon's: one of the losses is the price.
struct Room_eventdemontext2skill : LocalBean {
  int EventID = 0;
  std::string Notes;
  std::vector<int> Loses;
  int GetID = 0, Weight = 0;

  void Columns(ColumnList& c) {
    c("EventID", EventID)("Notes", Notes)("Loses", Loses)("GetID", GetID)("Weight", Weight);
  }
};

struct Room_eventdemontext2lose : LocalBean {
  int EventID = 0;
  std::string Notes;
  std::string Content1;  // text id
  std::string Content2, Image1;
  int LoseID = 0;  // Goods_food row whose first modifier is taken

  void Columns(ColumnList& c) {
    c("EventID", EventID)("Notes", Notes)("Content1", Content1)("Content2", Content2)("Image1", Image1)("LoseID",
                                                                                                        LoseID);
  }
};

// Skills of the turntable.
struct Room_eventgameturn : LocalBean {
  int EventID = 0;
  std::string Notes;
  int GetID = 0, Weight = 0;

  void Columns(ColumnList& c) {
    c("EventID", EventID)("Notes", Notes, As::TextOrNone)("GetID", GetID)("Weight", Weight);
  }
};

struct Room_level : LocalBean {
  int LevelID = 0;
  std::string Notes;
  std::vector<std::string> RoomIDs, RoomIDs1, RoomIDs2, RoomIDs3, RoomIDs4, RoomIDs5;

  // The maps for a visit; those of RoomIDs where the visit has none of its own.
  const std::vector<std::string>& GetList(size_t count) const {
    const std::vector<std::string>* lists[] = {&RoomIDs1, &RoomIDs2, &RoomIDs3, &RoomIDs4, &RoomIDs5};
    return count < std::size(lists) && !lists[count]->empty() ? *lists[count] : RoomIDs;
  }

  void Columns(ColumnList& c) {
    c("LevelID", LevelID)("Notes", Notes)("RoomIDs", RoomIDs)("RoomIDs1", RoomIDs1)("RoomIDs2", RoomIDs2)(
        "RoomIDs3", RoomIDs3)("RoomIDs4", RoomIDs4)("RoomIDs5", RoomIDs5);
  }
};

struct Room_colorstyle : LocalBean {
  int ID = 0;
  std::string Notes;
  int StyleID = 0;

  void Columns(ColumnList& c) { c("ID", ID)("Notes", Notes)("StyleID", StyleID); }
};

struct Room_soldierup : LocalBean {
  int RoomID = 0;
  std::string Notes;
  std::vector<std::string> Attributes;

  void Columns(ColumnList& c) { c("RoomID", RoomID)("Notes", Notes)("Attributes", Attributes); }
};

}  // namespace TableTool
