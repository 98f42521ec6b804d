/*
 * Computes the designers' expressions by recursive descent, without building a tree. Read only
 * stores each curve as text, so a mistake inside its expression shows when it is first used. Fill
 * cuts the braces out of a cell and hands each expression to Value, which runs a parser over it;
 * Comparison, Sum, Product, Sign, Power and Atom each call the next, tighter level. A curve goes
 * back through Value with a new parser that knows its arguments as names. Mistakes in curve lines
 * come back as a list, those in expressions are thrown.
 */
#include "tables/formula.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "engine/numbers.h"
#include "engine/parts.h"

namespace TableTool {
namespace {

using engine::TakePart, engine::Trimmed;

constexpr int kDeepest = 100;  // curves within curves, and brackets

}  // namespace

// Computes while it reads: expressions are short and each is read a few hundred times at most.
class FormulaParser {
 public:
  FormulaParser(const Formulas& formulas, std::string_view text, const Formulas::Names& names)
      : formulas_(formulas), text_(text), names_(names) {}

  double Whole() {
    double value = Comparison();
    // A complete expression uses up the whole text: "2 3" computes 2 and then fails on the "3".
    if (Peek()) throw FormulaError("\"" + std::string(text_.substr(at_)) + "\" is one too many");
    return value;
  }

 private:
  char Peek() {
    while (at_ < text_.size() && std::isspace(uint8_t(text_[at_]))) ++at_;
    return at_ < text_.size() ? text_[at_] : 0;
  }
  bool Take(std::string_view sign) {
    Peek();
    if (text_.substr(at_, sign.size()) != sign) return false;
    at_ += sign.size();
    return true;
  }
  void Expect(std::string_view sign) {
    if (!Take(sign)) throw FormulaError("\"" + std::string(sign) + "\" is missing in \"" + std::string(text_) + "\"");
  }

  double Comparison() {
    double left = Sum();
    // The longer signs are tried first, or "<" would take the start of "<=" and leave a stray "=".
    // Comparisons do not chain: in "1 < 2 < 3" the second "<" is left over and Whole throws.
    if (Take("<=")) return left <= Sum();
    if (Take(">=")) return left >= Sum();
    if (Take("==")) return left == Sum();
    if (Take("<")) return left < Sum();
    if (Take(">")) return left > Sum();
    return left;
  }
  double Sum() {
    // The loop groups from the left: 10 - 4 - 3 is 3, not 9.
    for (double left = Product();;) {
      if (Take("+")) {
        left += Product();
      } else if (Take("-")) {
        left -= Product();
      } else {
        return left;
      }
    }
  }
  double Product() {
    for (double left = Sign();;) {
      if (Take("*")) {
        left *= Sign();
      } else if (Take("/")) {
        left /= Sign();
      } else if (Take("%")) {
        left = std::fmod(left, Sign());
      } else {
        return left;
      }
    }
  }
  double Sign() {
    // Every bracket, argument, minus and exponent passes through here, so this one count limits
    // the recursion of a parser. A throw leaves it raised, which does not matter because the
    // parser goes with it.
    if (++depth_ > kDeepest) throw FormulaError("too many brackets");
    double value = Take("-") ? -Sign() : Power();
    --depth_;
    return value;
  }
  double Power() {
    double base = Atom();
    // The exponent is read by Sign, so it may be negative and powers group from the right: 2 ^ 3 ^
    // 2 is 512. A minus in front binds looser: -2 ^ 2 is -4.
    return Take("^") ? std::pow(base, Sign()) : base;
  }

  double Atom() {
    if (Take("(")) {
      double value = Comparison();
      Expect(")");
      return value;
    }
    Peek();
    size_t start = at_;
    while (at_ < text_.size() && (std::isalnum(uint8_t(text_[at_])) || text_[at_] == '_' || text_[at_] == '.')) ++at_;
    std::string word(text_.substr(start, at_ - start));
    if (word.empty()) throw FormulaError("a number is missing in \"" + std::string(text_) + "\"");
    if (std::isdigit(uint8_t(word[0])) || word[0] == '.') {
      if (auto number = engine::ParseNumber<double>(word)) return *number;
      throw FormulaError("\"" + word + "\" is no number");
    }
    // Without a bracket a curve wins over a name of the caller, and must then take no arguments.
    if (!Take("(")) return formulas_.curves_.contains(word) ? Call(word, {}) : names_(word);
    std::vector<double> arguments;
    if (!Take(")")) {
      do arguments.push_back(Comparison());
      while (Take(","));
      Expect(")");
    }
    return Call(word, arguments);
  }

  double Call(const std::string& name, const std::vector<double>& a) {
    if (a.size() == 1) {
      if (name == "round") return std::round(a[0]);
      if (name == "floor") return std::floor(a[0]);
      if (name == "ceil") return std::ceil(a[0]);
    }
    if (a.size() == 2) {
      if (name == "min") return std::min(a[0], a[1]);
      if (name == "max") return std::max(a[0], a[1]);
      if (name == "round") return std::round(a[0] / a[1]) * a[1];  // to the next multiple
    }
    // Both branches were computed before this choice, so "if" cannot stop a curve that calls
    // itself; that one ends in the depth error below.
    if (a.size() == 3 && name == "if") return a[0] != 0 ? a[1] : a[2];
    // The choice is cut to a whole number and kept within the list: with three values 2.7 takes
    // the second, 0 the first and 9 the third.
    if (a.size() > 1 && name == "choose") return a[a[0] >= 1 ? size_t(std::min(a[0], double(a.size() - 1))) : 1];

    auto found = formulas_.curves_.find(name);
    if (found == formulas_.curves_.end()) throw FormulaError("there is no curve " + name);
    const auto& [arguments, expression] = found->second;
    if (arguments.size() != a.size())
      throw FormulaError(name + " takes " + std::to_string(arguments.size()) + " numbers, not " +
                         std::to_string(a.size()));
    if (formulas_.depth_ >= kDeepest) throw FormulaError(name + " never ends");
    // This count belongs to Formulas and outlives the parser, so it has to go down on a throw too;
    // otherwise each failed curve would use up some of the depth for later ones.
    struct Depth {
      int& depth;
      ~Depth() { --depth; }
    } depth{++formulas_.depth_};
    // A curve sees only its own arguments and other curves. A name the caller knows, such as n,
    // has to be handed in.
    return formulas_.Value(expression, [&](const std::string& word) {
      for (size_t i = 0; i < a.size(); ++i)
        if (arguments[i] == word) return a[i];
      throw FormulaError("there is no number " + word + " in " + name);
    });
  }

  const Formulas& formulas_;
  std::string_view text_;
  const Formulas::Names& names_;
  size_t at_ = 0;
  int depth_ = 0;
};

std::vector<std::string> Formulas::Read(std::string_view text) {
  std::vector<std::string> mistakes;
  int number = 0;
  while (!text.empty()) {
    std::string_view line = TakePart(text, '\n');
    line = Trimmed(line.substr(0, line.find('#')));
    ++number;
    if (line.empty()) continue;

    // The first "=" divides the line, so an "==" in the expression stays whole. A bracket counts
    // as the argument list only when it stands before that sign.
    size_t equals = line.find('='), open = line.find('(');
    if (equals == line.npos) {
      mistakes.push_back(std::to_string(number) + ": a curve is written name(a, b) = expression");
      continue;
    }
    std::string_view head = Trimmed(line.substr(0, equals));
    Curve curve{{}, std::string(Trimmed(line.substr(equals + 1)))};
    if (open < equals) {
      std::string_view list = head.substr(open + 1, head.find(')') - open - 1);
      while (!Trimmed(list).empty()) curve.arguments.emplace_back(Trimmed(TakePart(list, ',')));
      head = Trimmed(head.substr(0, open));
    }
    // On a double name the first curve stays, also when it came from an earlier Read.
    if (!curves_.emplace(head, curve).second)
      mistakes.push_back(std::to_string(number) + ": there are two curves " + std::string(head));
  }
  return mistakes;
}

double Formulas::Value(std::string_view expression, const Names& names) const {
  return FormulaParser(*this, expression, names).Whole();
}

std::string Formulas::Fill(std::string_view cell, const Names& names) const {
  std::string filled;
  while (true) {
    size_t open = cell.find('{');
    filled += cell.substr(0, open);
    if (open == cell.npos) return filled;
    size_t close = cell.find('}', open);
    if (close == cell.npos) throw FormulaError("a { without its }");
    std::string_view expression = cell.substr(open + 1, close - open - 1), form;
    if (size_t colon = expression.find(':'); colon != expression.npos) {
      form = expression.substr(colon + 1);
      expression = expression.substr(0, colon);
    }
    double value = Value(expression, names);
    int digits = form.size() > 1 ? engine::ParseNumber<int>(form.substr(1), -1) : 0;
    if (digits < 0 || digits > 9 || (!form.empty() && form[0] != 'D' && form[0] != '.'))
      throw FormulaError("\"" + std::string(form) + "\" is no form: .2 or D3");
    if (!std::isfinite(value)) throw FormulaError("\"" + std::string(expression) + "\" has no value");
    // The scale decides where rounding happens: 1.8225 becomes 1.82 with ".2" and 2 without a
    // form. "D3" writes 7 as 007.
    double scale = form.starts_with('.') ? std::pow(10, digits) : 1;
    std::string number = engine::ToText(std::round(value * scale) / scale + 0.0);  // no minus before a zero
    if (form.starts_with('D') && int(number.size()) < digits) number.insert(0, size_t(digits) - number.size(), '0');
    filled += number;
    cell.remove_prefix(close + 1);
  }
}

}  // namespace TableTool
