/*
 * Turns an operation's name into a call on the phone's side. Call finds the row, brings the
 * caller's values into the forms that the row lists and hands them to the bridge. If the class
 * cannot be asked or throws, Unasked answers from the same row. Answers that come later travel
 * through an OnStringResult, whose name or method goes along as an argument.
 */
#include "sdk/java_class.h"

#include <algorithm>
#include <exception>

#include "engine/log.h"
#include "engine/numbers.h"

using namespace engine;

namespace sdk {
namespace {

// None when there is no such form of it.
BridgeValue In(ArgumentKind form, const BridgeValue& given) {
  auto number = [&](auto value) -> BridgeValue {
    using T = decltype(value);
    switch (form) {
      case AsText:
        if constexpr (std::is_same_v<T, bool>)
          return value ? "1" : "0";
        else
          return ToText(value);
      case AsInt:
        return ToInt(double(value));
      case AsBool:
        return value != T();
      case AsFloat:
        return float(value);
      case AsLong:
        if constexpr (std::is_integral_v<T>)
          return int64_t(value);
        else
          return ToLong(value);
      case AsDouble:
        return double(value);
      default:
        return {};
    }
  };
  // Numbers are converted among each other, but a text is never parsed: "5" given for AsInt yields
  // the empty value.
  return std::visit(
      [&](const auto& value) -> BridgeValue {
        using T = std::decay_t<decltype(value)>;
        if constexpr (std::is_arithmetic_v<T>)
          return number(value);
        else if constexpr (std::is_same_v<T, std::string>)
          return form == AsText ? given : BridgeValue();
        else
          return form == AsObject ? given : BridgeValue();
      },
      given);
}

}  // namespace

const JavaOperation* JavaClass::Find(std::string_view operation) const {
  // The first match counts, so a second row of the same name would never be reached.
  auto row = std::ranges::find(rows_, operation, &JavaOperation::operation);
  return row == rows_.end() ? nullptr : &*row;
}

BridgeValue JavaClass::Call(std::string_view operation, std::initializer_list<BridgeValue> given,
                            const Answer& later) const {
  auto fault = [&](const char* what) {
    Report(LogKind::Error, std::string(type_) + " is asked for " + std::string(operation) + " " + what);
  };
  const JavaOperation* row = Find(operation);
  // Without a row there is no fallback either: the result is empty and `later` is not called.
  if (!row) return fault("and has no such row"), BridgeValue();
  std::string_view type = row->type.empty() ? type_ : row->type;
  std::string_view method = row->method.empty() ? operation : row->method;
  if (!inEditor && (open || !row->type.empty()) && Bridge::Get().Has(type, method)) {
    std::vector<BridgeValue> arguments;
    OnStringResult* receiver = nullptr;
    auto next = given.begin();
    for (const JavaArgument& argument : row->arguments) {
      if (argument.kind == Always) {
        arguments.push_back(argument.always);
      } else if (argument.kind == AnswerTo) {
        if (later) receiver = &OnStringResult::Wait(row->tag.empty() ? operation : row->tag, later);
        arguments.push_back(std::string(receiver ? receiver->Name() : ""));
      } else if (argument.kind == AnswerBy) {
        receiver = &OnStringResult::WaitOnShared(later);
        arguments.push_back(OnStringResult::kMethod);
      } else {
        // Only these places use up a given value. With {AsText, "OnDelMailResult"} the caller
        // gives one value, and the fixed text takes none.
        arguments.push_back(next == given.end() ? BridgeValue() : In(argument.kind, *next++));
        // Index 0 is the empty value, for one that is missing or does not fit. It is reported but
        // still passed, so that later arguments keep their places.
        if (arguments.back().index() == 0) fault("without all that it takes");
      }
    }
    if (next != given.end()) fault("with more than it takes");
    try {
      return Bridge::Get().CallWith(type, method, arguments);
    } catch (const std::exception& error) {
      Log(LogKind::Warning, std::string(type) + "." + std::string(method) + " failed: " + error.what());
    }
    // Reached only after an exception, since success returns above. The receiver is dropped
    // because Unasked now takes care of `later`.
    if (receiver) receiver->Forget();
  }
  return Unasked(operation, later);
}

BridgeValue JavaClass::Unasked(std::string_view operation, const Answer& later) const {
  const JavaOperation* row = Find(operation);
  if (!row) return {};
  const BridgeValue& answer = inEditor ? row->editor : row->fallback;
  // Runs `later` before this returns, so callers must be ready to hear the answer during their own
  // call.
  if (auto* text = std::get_if<std::string>(&answer); text && later) later(*text);
  return answer;
}

}  // namespace sdk
