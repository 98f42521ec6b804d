/*
 * Works out level gains, animation curves and the share of players beaten from tables searched by
 * id. A missing row has an answer in each case: a cost of 1, a flat curve, or a percentage made
 * from the room number itself.
 */
#include "tables/characters.h"

#include <algorithm>

#include "core/ask.h"
#include "core/heading.h"
#include "core/report.h"
#include "core/text.h"
#include "engine/parts.h"
#include "tables/doors.h"

namespace TableTool {

using Vyx::Util::Utils::FormatString;

int Character_LevelModel::GetExp(int level) const {
  const Character_Level* row = GetBeanById(level);
  return row ? row->Exp : 1;
}

int Character_LevelModel::GetLevelUpCount(int addexp) const {
  auto& player = core::Ask<Player>();
  int level = player.GetLevel();
  // The sum is 64 bits wide so that adding cannot overflow an int. With 50 held, 100 added and
  // costs of 60 and 80, two levels are gained and 10 is left.
  int64_t total = player.GetExp() + addexp, count = 0;
  // Beyond the last row each level costs 1.
  for (; total >= GetExp(level); ++level, ++count) {
    // Adds the remaining levels at once instead of looping through them, capped at what an int
    // holds.
    if (!GetBeanById(level)) return int(std::min<int64_t>(count + total, INT32_MAX));
    total -= GetExp(level);
  }
  return int(count);
}

const engine::Curve& Curve_curve::GetCurve() const {
  // The curve is kept after the first call, so later changes to Values would not show.
  if (curve_) return *curve_;
  std::vector<engine::CurveKey> keys;
  for (std::string_view text : Values) {
    float numbers[4] = {};
    for (float& number : numbers) number = engine::ParseNumber<float>(engine::TakePart(text, ','), 0);
    keys.push_back({numbers[0], numbers[1], numbers[2], numbers[3]});
  }
  return curve_.emplace(std::move(keys));
}

const engine::Curve& Curve_curveModel::GetCurve(int id) const {
  static const engine::Curve flat;
  if (const Curve_curve* row = GetBeanById(id)) return row->GetCurve();
  core::Reported("Curve_curveModel_Extra", "GetCurve id[{0}] is invalid.", id);
  return flat;
}

// The player's place on the line between the two scores around it.
std::string Beat_beatModel::GetBeat(int layer) const {
  int start = 0, end = int(Size()) - 1;
  const Beat_beat* row = GetBeanById(start + (end - start) / 2);
  while (row && end != start) {
    // Halves the range until one row is left: the first whose score reaches layer, or the last row
    // if none does.
    int middle = start + (end - start) / 2;
    (row->Score < layer ? start : end) = row->Score < layer ? middle + 1 : middle;
    row = GetBeanById(start + (end - start) / 2);
  }
  // An empty table ends here, as id 0 finds nothing.
  if (!row) return FormatString("{0}%", Vyx::Util::MathVyx::Clamp(float(layer), 0, 100));
  const Beat_beat* before = GetBeanById(row->ID - 1);
  if (!before) return "0.1%";
  // Between scores 10 and 20 with rates 0.2 and 0.4, layer 15 has share 0.5 and rate 0.3.
  float share = float(layer - before->Score) / float(row->Score - before->Score);
  float rate = share * (row->Rate - before->Rate) + before->Rate;
  return FormatString("{0}%", Vyx::Util::Utils::GetFloat2(rate * 100));
}

}  // namespace TableTool
