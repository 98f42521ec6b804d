// What a thing does, line by line: what it is good for, its attributes and what one more level adds, and what its
// quality brings. The rows keep their height, so that nothing below them moves; letters shrink before they are cut.
//
//   <object name="lines" …><ItemLines/>
//     <object name="Text_Attribute" use="Item/Line"/>      the template of a line
//   </object>
//   ItemSheet sheet(one);
//   lines->Show(sheet.lines);
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/sequence.h"
#include "engine/ui/text.h"
#include "save/equip_one.h"

// One attribute as it is written: "Max health + 902 (+ 63)".
struct ItemLine {
  std::string name, sign, value, next;
  engine::Colour colour{1, 1, 1, 1};
  std::string Words(std::string_view value) const;
};

enum class ItemView {
  Owned,  // as this hero has it, with the next level
  Sold,   // the same without its description
  Book    // as the table has it
};
// All that is written about a thing. The hero is summed up once for it.
struct ItemSheet {
  std::vector<ItemLine> lines;
  int64_t power = 0;  // what its chief attribute, the last one in the table, adds to the hero's
  explicit ItemSheet(const LocalSave::EquipOne& one, ItemView view = ItemView::Owned);
};

class EquipInfoAttributeOne : public engine::Component {
 public:
  engine::Ref<engine::Text> Text_Attr;
  engine::Ref<engine::Object> grows;  // the strip behind what grows with the next level

  void Show(const ItemLine& line);
  void RunTo(const ItemLine& line);  // the number runs up from where it stands
  void Fields(engine::Fields& f) { f(FIELDS(Text_Attr, grows)); }

 private:
  void Write(int64_t number);
  ItemLine line_;
  std::optional<int64_t> whole_;  // its value, if that is a whole number
  int64_t number_ = 0;            // that stands there now
  bool percent_ = false;
  engine::Ref<engine::Sequence> runs_;
};

class ItemLines : public engine::Component {
 public:
  engine::Ref<EquipInfoAttributeOne> Text_Attribute;
  float row = 37.5f;  // high, and less where many share little room

  void Show(const std::vector<ItemLine>& lines);
  void RunTo(const std::vector<ItemLine>& lines);  // after a level
  void SlideIn();
  int Count() const { return shown_; }

  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(Text_Attribute, row)); }

 private:
  void Place(size_t count);
  std::vector<engine::Ref<EquipInfoAttributeOne>> lines_;
  int shown_ = 0;
};
