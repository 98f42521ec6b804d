// Numbers that follow a rule, for the designers' tables. Curves have names and are kept in one file:
//
//   growth(chapter) = 1.35 ^ (chapter - 1)
//   monsterHp(chapter, room) = 90 * growth(chapter) * (1 + 0.04 * room)
//
// and cells refer to them in braces: "{monsterHp(2, n)}" or "HPMax + {20 * growth(3)}".
#pragma once

#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace TableTool {

struct FormulaError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

class Formulas {
 public:
  // The value of a name that is no curve; throws FormulaError when there is none.
  using Names = std::function<double(const std::string& name)>;

  // One curve a line, # for comments. Answers every mistake as "line: what".
  std::vector<std::string> Read(std::string_view text);

  // Numbers, names, + - * / % ^, comparisons (1 or 0), round floor ceil min max if, curves; choose(2, a, b, c) is b.
  double Value(std::string_view expression, const Names& names) const;
  // Fills the braces of a cell. A value is written as a whole number; "{x:.2}" keeps at most two decimals and "{x:D3}"
  // writes at least three digits.
  std::string Fill(std::string_view cell, const Names& names) const;

 private:
  friend class FormulaParser;
  struct Curve {
    std::vector<std::string> arguments;
    std::string expression;
  };
  std::map<std::string, Curve, std::less<>> curves_;
  mutable int depth_ = 0;
};

}  // namespace TableTool
