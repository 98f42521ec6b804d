/*
 * Keeps named numbers and texts in memory and stores them as XML, with the previous file as a
 * backup. Getters and setters touch entries_ alone, and a real change sets changed_. Step, called
 * once a frame, gives the writer a copy and collects the result in a later frame, while Flush goes
 * the same way but waits. Written turns each result into the flags that decide whether to try
 * again and whether the file on disk may become the backup.
 */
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
  size_t fewest = kNonsense;
  Reading found = ReadKept(path_, kLargestSettings, Spare::ForDamaged, [&](std::string& bytes) {
    Entries entries;
    size_t faults = Read(bytes, entries);
    // Of several readings the one with the fewest faults is kept, the earlier one if they are
    // equal. Nonsense is not below the starting value, so it never replaces the empty entries.
    if (faults < fewest) fewest = faults, entries_ = std::move(entries);
    return faults;
  });
  sound_ = found.sound;
  unread_ = found.unread;
  if (unread_) {
    Report(LogKind::Error, "the stored settings cannot be read, and none are stored until the next start: " + path_ +
                               ": " + unread_.message());
  } else if (!found.fault.empty()) {
    Report(LogKind::Error, "the stored settings were damaged: " + path_ + ": " + found.fault);
  }
}

// Waits up to the default limit; a destructor has nobody to hand the error to.
Settings::~Settings() { (void)Flush(); }

template <class T>
const T* Settings::Find(std::string_view key) const {
  auto found = entries_.find(key);
  // A value of another kind gives null too, so asking for a float where an int is stored yields
  // the fallback.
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
    // Setting an equal value again causes no write. Values of different kinds are unequal, so an
    // int 7 is replaced by a float 7.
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
  // StartWriting has cleared the flag, so a failure must set it again or the values would wait for
  // the next change.
  changed_ = changed_ || error;
  // One successful write makes the file fit to be a backup, and a later failure does not take that
  // back.
  sound_ = sound_ || !error;
  return error;
}

bool Settings::StartWriting() {
  if (!changed_ || unread_) return false;
  // Cleared before the write, so a change made while it is under way counts as new. The writer
  // gets copies because entries_ may change meanwhile.
  changed_ = false;
  writer_.Start([path = path_, entries = entries_, sound = sound_] { return Write(path, entries, sound); });
  return true;
}

std::error_code Settings::Flush(std::chrono::milliseconds limit) {
  auto end = std::chrono::steady_clock::now() + limit;
  // Where writing is barred the loop ends at once and this error is the answer.
  std::error_code error = unread_;
  for (int i = 0; i < 2; ++i) {  // one with older values may be on its way
    if (!writer_.Busy() && !StartWriting()) break;
    auto left = std::chrono::ceil<std::chrono::milliseconds>(end - std::chrono::steady_clock::now());
    // Both passes share one limit; when it has run out, the wait is zero rather than negative.
    auto result = writer_.Take(std::max(left, {}));
    if (!result) return std::make_error_code(std::errc::timed_out);
    // If the first pass fails, changed_ is set again and the second pass tries once more; the last
    // result counts.
    error = Written(*result);
  }
  return error;
}

void Settings::Step(double realTime) {
  if (writer_.Busy()) {
    auto result = writer_.Take();
    if (!result) return;
    Written(*result);
  }
  if (realTime < nextWrite_) return;
  // The pause is counted from a write that began: after one at 10.0, a change at 10.2 waits until
  // 10.5, but after a longer rest a change is written at the next step.
  if (StartWriting()) nextWrite_ = realTime + kWriteEvery;
}

bool Settings::Import(const std::string& path) {
  // Read apart from entries_, so a file that makes no sense changes nothing. From one with a few
  // faulty entries the rest is taken, and settings it does not name stay.
  Entries read;
  std::string bytes;
  std::error_code error = ReadFile(path, bytes, kLargestSettings);
  if (error || Read(bytes, read) == kNonsense) {
    Report(LogKind::Error, "these settings cannot be taken over: " + path + ": " +
                               (error ? error.message() : std::string("they make no sense")));
    return false;
  }
  for (auto& [key, value] : read) Set(key, std::move(value));
  return true;
}

size_t Settings::Read(std::string& bytes, Entries& entries) {
  pugi::xml_document document;
  // Parses inside the buffer and changes it, so the caller's bytes are used up afterwards.
  if (!document.load_buffer_inplace(bytes.data(), bytes.size(), pugi::parse_default, pugi::encoding_utf8)) {
    return kNonsense;
  }
  size_t faults = 0;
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
      ++faults;
    }
  }
  return faults;
}

std::error_code Settings::Write(const std::string& path, const Entries& entries, bool backup) {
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
  // Skipped for a file not known to be sound, which would otherwise take the place of a good
  // backup. If the backup fails, the write ends here and the stored file stays as it is.
  if (backup && FileExists(path)) {
    if (auto error = LinkFile(path, path + ".backup")) return error;
  }
  return ReplaceFile(path, std::move(out).str());
}

}  // namespace engine
