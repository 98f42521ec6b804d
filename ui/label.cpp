/*
 * Keeps a table text current by its id: while the label is active, each language change looks it
 * up again, and a plain text clears the id so that later changes leave it alone.
 */
#include "ui/label.h"

void Label::SetArguments(std::string_view id, std::vector<std::string> arguments) {
  tid = id;
  arguments_ = std::move(arguments);
  Translate();
}
void Label::SetText(std::string_view text) {
  tid.clear();
  Text::SetText(text);
}
void Label::Translate() {
  if (!tid.empty()) Text::SetText(LanguageManager::Get().GetLanguageByTID(tid, arguments_));
}

void Label::Activated() {
  Text::Activated();
  LanguageManager::Get().onChange.Add({this, &Label::Translate});
  Translate();
}
void Label::Deactivated() {
  if (LanguageManager::Exists()) LanguageManager::Get().onChange.Remove({this, &Label::Translate});
  Text::Deactivated();
}
