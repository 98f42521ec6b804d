#include "engine/settings.h"

#include <pugixml.hpp>
#include <sstream>

#include "engine/files.h"
#include "engine/log.h"
#include "engine/numbers.h"

namespace engine {
namespace {

constexpr size_t kLargestSettings = 16u << 20;
constexpr double kWriteEvery = 0.5;  // seconds; leaves the disk half a second of the promised one

}  // namespace

Settings::Settings(std::string path) : path_(std::move(path)) {
  std::string fault = Read(path_, entries_);
  if (fault.empty()) return;
  std::string aside = path_ + ".broken";
  if (auto error = RenameFile(path_, aside)) fault += "; it cannot be set aside: " + error.message();
  Report(LogKind::Error, "the stored settings cannot be read and start anew: " + path_ + ": " + fault);
}

Settings::~Settings() { (void)Flush(); }

template <class T>
const T* Settings::Find(std::string_view key) const {
  auto found = entries_.find(key);
  return found == entries_.end() ? nullptr : std::get_if<T>(&found->second);
}

int Settings::GetInt(std::string_view key, int fallback) const {
  auto* value = Find<int>(key);
  return value ? *value : fallback;
}

float Settings::GetFloat(std::string_view key, float fallback) const {
  auto* value = Find<float>(key);
  return value ? *value : fallback;
}

std::string Settings::GetText(std::string_view key, std::string_view fallback) const {
  auto* value = Find<std::string>(key);
  return value ? *value : std::string(fallback);
}

void Settings::Set(std::string_view key, Value value) {
  auto found = entries_.find(key);
  if (found == entries_.end()) {
    entries_.emplace(std::string(key), std::move(value));
  } else if (found->second != value) {
    found->second = std::move(value);
  } else {
    return;
  }
  changed_ = true;
}

void Settings::Delete(std::string_view key) {
  auto found = entries_.find(key);
  if (found == entries_.end()) return;
  entries_.erase(found);
  changed_ = true;
}

void Settings::DeleteAll() {
  changed_ = changed_ || !entries_.empty();
  entries_.clear();
}

// One report for a row of failures; what could not be stored stays to be tried again.
std::error_code Settings::Written(std::error_code error) {
  if (error && !faultTold_) Report(LogKind::Error, "the settings cannot be stored: " + path_ + ": " + error.message());
  faultTold_ = bool(error);
  changed_ = changed_ || error;
  return error;
}

void Settings::EndWriting() {
  if (!writer_.joinable()) return;
  writer_.join();
  Written(writerError_);
}

std::error_code Settings::Flush() {
  EndWriting();
  if (!changed_) return {};
  changed_ = false;
  return Written(Write(path_, entries_));
}

void Settings::Step(double realTime) {
  if (writing_ || realTime < nextWrite_) return;
  EndWriting();
  if (!changed_) return;
  nextWrite_ = realTime + kWriteEvery;
  changed_ = false;
  writing_ = true;
  writer_ = std::thread([this, entries = entries_] {
    writerError_ = Write(path_, entries);
    writing_ = false;
  });
}

bool Settings::Import(const std::string& path) {
  Entries read;
  std::string fault = FileExists(path) ? Read(path, read) : "there is no such file";
  if (!fault.empty()) {
    Report(LogKind::Error, "these settings cannot be taken over: " + path + ": " + fault);
    return false;
  }
  for (auto& [key, value] : read) Set(key, std::move(value));
  return true;
}

std::string Settings::Read(const std::string& path, Entries& entries) {
  if (!FileExists(path)) return {};
  std::string bytes;
  if (auto error = ReadFile(path, bytes, kLargestSettings)) return error.message();
  pugi::xml_document document;
  auto result = document.load_buffer_inplace(bytes.data(), bytes.size(), pugi::parse_default, pugi::encoding_utf8);
  if (!result) return std::string(result.description()) + " at byte " + std::to_string(result.offset);
  int skipped = 0;
  for (auto entry : document.document_element().children()) {
    std::string name = entry.attribute("name").value(), text = entry.attribute("value").value();
    std::string_view type = entry.attribute("type").value();
    if (type == "string") {
      entries[name] = text;
    } else if (auto whole = ParseNumber<int>(text); whole && type == "integer") {
      entries[name] = *whole;
    } else if (auto real = ParseNumber<float>(text); real && type == "real") {
      entries[name] = *real;
    } else {
      ++skipped;
    }
  }
  if (skipped) {
    Report(LogKind::Warning, "stored settings skipped that hold no value: " + std::to_string(skipped) + " in " + path);
  }
  return {};
}

std::error_code Settings::Write(const std::string& path, const Entries& entries) {
  pugi::xml_document document;
  auto root = document.append_child("settings");
  for (auto& [key, value] : entries) {
    auto entry = root.append_child("entry");
    entry.append_attribute("name") = key.c_str();
    auto put = [&](const char* type, const std::string& text) {
      entry.append_attribute("type") = type;
      entry.append_attribute("value") = text.c_str();
    };
    if (auto* whole = std::get_if<int>(&value)) {
      put("integer", ToText(*whole));
    } else if (auto* real = std::get_if<float>(&value)) {
      put("real", ToExactText(*real));
    } else {
      put("string", std::get<std::string>(value));
    }
  }
  std::ostringstream out;
  document.save(out, " ", pugi::format_indent, pugi::encoding_utf8);
  return ReplaceFile(path, std::move(out).str());
}

}  // namespace engine
