// The publishers' classes on the phone's side, as tables: a row for each thing that the game asks of them.
//
//   const sdk::JavaOperation kMail[] = {
//       {"getNeverReadMailNum"},
//       {"getChannelId", {}, "9999999"},                                         // the answer when nobody is there
//       {"delMail", {AsText, "OnDelMailResult"}, {}, "delMailT"},                // another name there, a fixed text
//       {"getMailList", {AnswerTo}, "", "getAllMailListT", "getMailList_Callback_"},
//   };
//   sdk::JavaClass mail("com.maker.Mail", kMail);
//   int unread = mail.Ask<int>("getNeverReadMailNum");
//   mail.Call("getMailList", {}, [](const std::string& mails) { … });              // hears it later, once
#pragma once

#include <initializer_list>
#include <span>
#include <string_view>
#include <vector>

#include "engine/bridge.h"
#include "sdk/receiver.h"

namespace sdk {

// The game runs in its makers' editor, where there is no phone: rows answer what they have for it. Only tests set it.
inline bool inEditor = false;

// What stands at one place of a call. What the caller gives is passed in this form: true as 1, 5 as "5".
enum ArgumentKind {
  AsText,
  AsInt,
  AsBool,
  AsFloat,
  AsLong,
  AsDouble,
  AsObject,
  AnswerTo,  // the name of a new object that hears the answer; "" when the caller wants none
  AnswerBy,  // the method of the shared object that hears it
  Always,    // the same value in every call
};

struct JavaArgument {
  JavaArgument(ArgumentKind kind) : kind(kind) {}
  JavaArgument(const char* always) : kind(Always), always(always) {}
  JavaArgument(int always) : kind(Always), always(always) {}
  JavaArgument(bool always) : kind(Always), always(always) {}

  ArgumentKind kind;
  engine::BridgeValue always;
};

struct JavaOperation {
  std::string_view operation;  // as the game calls it
  std::vector<JavaArgument> arguments = {};
  // The answer when it cannot be asked. A later answer is then given at once if this is a text, else never.
  engine::BridgeValue fallback = {};
  std::string_view method = {};     // when it is called otherwise there
  std::string_view tag = {};        // begins the name of the object that hears the answer; else the operation does
  std::string_view type = {};       // when it belongs to another class; such a row need not wait for `open`
  engine::BridgeValue editor = {};  // in place of the fallback when the game runs in the editor
};

class JavaClass {
 public:
  // The rows must outlive it.
  JavaClass(std::string_view type, std::span<const JavaOperation> rows, bool open = true)
      : open(open), type_(type), rows_(rows) {}

  bool open;  // until then every operation answers its fallback

  // Never fails: an operation that is missing or ends with an error answers its fallback.
  engine::BridgeValue Call(std::string_view operation, std::initializer_list<engine::BridgeValue> given = {},
                           const Answer& later = {}) const;
  // As if nobody were there.
  engine::BridgeValue Unasked(std::string_view operation, const Answer& later = {}) const;
  // The answer, or `otherwise` when it is of another kind.
  template <class T>
  T Ask(std::string_view operation, std::initializer_list<engine::BridgeValue> given = {}, T otherwise = {}) const {
    engine::BridgeValue answer = Call(operation, given);
    T* found = std::get_if<T>(&answer);
    return found ? std::move(*found) : std::move(otherwise);
  }

 private:
  const JavaOperation* Find(std::string_view operation) const;
  std::string_view type_;
  std::span<const JavaOperation> rows_;
};

}  // namespace sdk
