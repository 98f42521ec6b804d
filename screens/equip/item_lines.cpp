/*
 * Turns a piece into lines of text and shows them. ItemSheet gathers the lines from the tables,
 * ItemLines gives each one a place in its column, and EquipInfoAttributeOne writes it, at once or
 * with a running number. Show sets everything directly; RunTo starts from what stands there now,
 * so it needs an earlier Show of as many lines. The line objects are clones of one hidden template
 * and are kept for reuse.
 */
#include "screens/equip/item_lines.h"

#include <map>

#include "core/text.h"
#include "engine/numbers.h"
#include "engine/ui/rect_transform.h"
#include "tables/equipment.h"
#include "tables/registry.h"

using namespace engine;
using LocalSave::EquipOne;
using Vyx::Util::Utils::FormatString;

namespace {

constexpr Colour kWhite{1, 1, 1, 1}, kPale = Colour::Hex(0xd3c6db), kBlue = Colour::Hex(0x8fd8ff),
                                     kGold = Colour::Hex(0xffd35c), kGrown = Colour::Hex(0x7dea7e);
constexpr Colour kAdditions[] = {kBlue, kGold};  // by the quality that brings them

const TableTool::Equip_equipModel& Table() { return Tables().Equip_equip(); }

// As the hero's own power weighs them (save/power.cpp); percents count by whole ones.
int64_t PowerOf(const EquipOne& one, float up) {
  static const std::map<std::string_view, int> worth = {
      {"HPMax", 1},        {"Attack", 4},         {"EquipBaby:Attack", 2}, {"DamageResist%", 10},
      {"MoveSpeed", 2},    {"MoveSpeed%", 10},    {"TrapHittedReduce", 2}, {"TrapHittedReduce%", 10},
      {"HitVampire", 2},   {"HitVampire%", 10},   {"BodyHittedReduce", 2}, {"BodyHittedReduce%", 10},
      {"KillVampire", 2},  {"KillVampire%", 10},  {"Att_Poison_Add", 2},   {"Att_Poison_Add%", 10},
      {"Att_Fire_Add", 2}, {"Att_Fire_Add%", 10}, {"BulletReduce%", 10},   {"CritRate%", 10},
      {"CritValue%", 10},  {"AttackSpeed%", 10},  {"AttackValue%", 10}};
  int64_t power = 0;
  for (auto& data : Table().GetEquipAttributes(one.EquipID, one.Level)) {
    auto known = worth.find(data.goodType);
    if (known == worth.end()) continue;
    int64_t value = ToLong(float(data.value) * (up + 1));
    power = known->second * (data.percent ? value / 100 : value);
  }
  return power;
}

}  // namespace

// The number is passed in and not taken from value, so that a running line can write the steps
// between. Name Attack, sign +, number 120 and next 12 give "Attack + 120 (12)", the bracket in
// green. Without a sign the name is the whole line.
std::string ItemLine::Words(std::string_view number) const {
  std::string words = sign.empty() ? name : FormatString("{0} {1} {2}", name, sign, number);
  return next.empty() ? words : FormatString("{0} <color=#7dea7e>({1})</color>", words, next);
}

ItemSheet::ItemSheet(const EquipOne& one, ItemView view) {
  if (!one.data()) return;
  if (view != ItemView::Sold) {
    if (std::string about = one.SpecialInfoString(); !about.empty()) lines.push_back({about, {}, {}, {}, kPale});
  }
  bool book = view == ItemView::Book;
  float up = book ? 0 : Table().GetUpPercent(one.EquipID);
  for (auto& show : Table().GetEquipShowAttrs(one.EquipID, one.Level, up)) {
    lines.push_back({show.goodType, show.symbol, show.value, {}, kWhite});
  }
  if (!book && one.CanLevelUp()) {
    auto next = Table().GetEquipAttributesNext(one.EquipID, one.Level, up);
    // The next values belong to the attribute lines, which are the last ones so far: one line
    // about the piece and two attributes make 3, minus 2 gives a start at 1. The additions must
    // therefore be added afterwards.
    size_t first = lines.size() - next.size();
    for (size_t i = 0; i < next.size(); ++i) lines[first + i].next = next[i];
  }
  for (size_t i = 0; auto& text : Table().GetEquipShowAddAttributes(one.EquipID)) {
    // The first addition is blue, the second gold, and further ones stay gold because the index
    // stops at the last colour.
    lines.push_back({text, {}, {}, {}, kAdditions[std::min(i++, std::size(kAdditions) - 1)]});
  }
  power = book ? ParseNumber<int64_t>(one.data()->InitialPower, 0) : PowerOf(one, up);
}

void EquipInfoAttributeOne::Write(int64_t number) {
  number_ = number;
  Text_Attr->SetText(line_.Words(ToText(number) + (percent_ ? "%" : "")));
}

void EquipInfoAttributeOne::Show(const ItemLine& line) {
  if (runs_) runs_->Kill();
  line_ = line;
  percent_ = line.value.ends_with('%');
  // Drops the percent sign, if there is one, before parsing: "12%" gives 12. "7.5%" is no whole
  // number, so whole_ stays empty and RunTo leaves out the counting.
  whole_ = ParseNumber<int64_t>(std::string_view(line.value).substr(0, line.value.size() - percent_));
  number_ = whole_.value_or(0);
  Text_Attr->SetText(line.Words(line.value));
  Text_Attr->SetColour(line.colour);
  Text_Attr->GetObject().SetLocalScale({1, 1, 1});
  grows->SetActive(!line.next.empty());
}

void EquipInfoAttributeOne::RunTo(const ItemLine& line) {
  constexpr float kSeconds = 0.3f;
  // Read before Show, which overwrites number_ and line_. Write keeps number_ up to date, so a run
  // that is interrupted at 130 goes on from 130.
  int64_t from = number_;
  bool same = line.value == line_.value;
  Show(line);
  if (same) return;
  auto& run = Sequence::Make(this).Unscaled();
  runs_ = &run;
  Text_Attr->SetColour(kGrown);
  Text_Attr->GetObject().SetLocalScale({1.08f, 1.08f, 1});
  run.Append(ScaleTo(Text_Attr->GetObject(), 1, kSeconds)).Join(ColourTo(*Text_Attr, line.colour, kSeconds));
  if (!whole_) return;  // 7.5%
  // Show has already written the final number, so the old one is put back before the count starts.
  Write(from);
  run.Join(Tween(kSeconds, [this, from, to = *whole_](float part) {
    // From 100 to 140, half way gives 120. The end is taken as it is, so rounding can't leave the
    // line beside its true value.
    Write(part >= 1 ? to : from + ToLong(double(to - from) * double(part)));
  }));
}

void ItemLines::Created() { Text_Attribute->GetObject().SetActive(false); }

void ItemLines::Place(size_t count) {
  // Clones are only added; those beyond count are hidden below and wait for a longer list.
  while (lines_.size() < count) {
    lines_.push_back(Clone(Text_Attribute->GetObject(), &GetObject()).Get<EquipInfoAttributeOne>());
  }
  // Lines shrink when they don't fit: with 200 of room and a row of 50, five lines get 40 each and
  // the first two centres lie at -20 and -60. The max keeps an empty list from dividing by zero.
  float room = GetObject().GetRect()->Height(), height = std::min(row, room / float(std::max<size_t>(count, 1)));
  for (size_t i = 0; i < lines_.size(); ++i) {
    Object& line = lines_[i]->GetObject();
    line.SetActive(i < count);
    line.GetRect()->SetSize({line.GetRect()->Width(), height});
    line.GetRect()->SetAnchoredPosition({0, -height * (float(i) + 0.5f)});
  }
  shown_ = int(count);
}

void ItemLines::Show(const std::vector<ItemLine>& lines) {
  Place(lines.size());
  for (size_t i = 0; i < lines.size(); ++i) lines_[i]->Show(lines[i]);
}
void ItemLines::RunTo(const std::vector<ItemLine>& lines) {
  // With another number of lines the old and new ones don't pair up by index, so nothing runs.
  if (int(lines.size()) != shown_) return Show(lines);
  for (size_t i = 0; i < lines.size(); ++i) lines_[i]->RunTo(lines[i]);
}

void ItemLines::SlideIn() {
  constexpr float kFrom = -24, kApart = 0.03f, kSeconds = 0.18f;
  for (int i = 0; i < shown_; ++i) {
    Object& line = lines_[size_t(i)]->GetObject();
    // Only x is moved aside; y is the place that Place has given. The third line waits 0.06 s and
    // arrives at 0.24 s.
    line.GetRect()->SetAnchoredPosition({kFrom, line.GetRect()->AnchoredPosition().y});
    Sequence::Make(this).Wait(kApart * float(i)).Append(AnchoredMoveTo(line, Axis::X, 0, kSeconds)).Unscaled();
  }
}
