#include "core/player_prefs.h"

#include "core/cipher.h"
#include "core/error_reports.h"
#include "core/password.h"
#include "engine/numbers.h"

namespace PlayerPrefsEncrypt {
namespace {

using core::kSettingsKey, core::kSettingsStart;
using engine::Settings;

struct Secret {
  std::string key, start;
};

std::optional<Secret> Current() {
  std::optional<Secret> secret(std::in_place);
  secret->key = kSettingsKey.Current();
  secret->start = core::FromBase64(kSettingsStart.Current()).value_or("");
  if (secret->key.size() != 32 || secret->start.size() != 16) secret.reset();
  return secret;
}
Secret Usual() { return {kSettingsKey.usual, *core::FromBase64(kSettingsStart.usual)}; }

// Zeros as fill do not tell a wrong key; that what comes out is text does.
bool IsText(std::string_view bytes) {
  size_t follow = 0;
  for (unsigned char c : bytes) {
    if (follow) {
      if ((c & 0xC0) != 0x80) return false;
      --follow;
    } else if (c >= 0x80) {
      follow = c >= 0xC2 && c < 0xE0 ? 1 : (c & 0xF0) == 0xE0 ? 2 : c >= 0xF0 && c < 0xF5 ? 3 : 0;
      if (!follow) return false;
    } else if (c < 0x20 && c != '\n' && c != '\r' && c != '\t') {
      return false;
    }
  }
  return follow == 0;
}

std::optional<std::string> Decrypt(std::string_view bytes, const Secret& secret) {
  auto text = core::AesDecipher(bytes, secret.key, secret.start, core::Fill::Zeros);
  if (!text) return {};
  text->resize(text->find_last_not_of('\0') + 1);
  return IsText(*text) ? text : std::nullopt;
}

std::optional<std::string> Find(std::string_view key) {
  auto& settings = Settings::Get();
  std::string name = GetHash(key);
  if (!settings.Has(name)) return {};
  if (auto bytes = core::FromBase64(settings.GetText(name))) {
    auto secret = Current();
    if (auto text = secret ? Decrypt(*bytes, *secret) : std::nullopt) return text;
    if (auto text = Decrypt(*bytes, Usual())) return text;
  }
  SdkManager::Bugly_Report("PlayerPrefsEncrypt", "the stored setting " + std::string(key) + " does not decipher");
  return {};
}

template <class T>
T Get(std::string_view key, T fallback) {
  auto text = Find(key);
  return text ? engine::ParseNumber<T>(*text, T()) : fallback;
}

}  // namespace

void SetString(std::string_view key, std::string_view value) {
  auto secret = Current();
  if (!secret) {
    SdkManager::Bugly_Report("PlayerPrefsEncrypt", "the settings for the key cannot be used: the usual key holds");
    secret = Usual();
  }
  auto bytes = core::AesEncipher(value, secret->key, secret->start, core::Fill::Zeros);
  if (bytes) Settings::Get().SetText(GetHash(key), core::ToBase64(*bytes));
}
void SetInt(std::string_view key, int value) { SetString(key, std::to_string(value)); }
void SetUInt(std::string_view key, uint32_t value) { SetString(key, std::to_string(value)); }
void SetLong(std::string_view key, int64_t value) { SetString(key, std::to_string(value)); }
void SetULong(std::string_view key, uint64_t value) { SetString(key, std::to_string(value)); }
void SetFloat(std::string_view key, float value) { SetString(key, engine::ToExactText(value)); }
void SetBool(std::string_view key, bool value) { SetString(key, value ? "True" : "False"); }

std::string GetString(std::string_view key, std::string_view fallback) {
  return Find(key).value_or(std::string(fallback));
}
int GetInt(std::string_view key, int fallback) { return Get(key, fallback); }
uint32_t GetUInt(std::string_view key, uint32_t fallback) { return Get(key, fallback); }
int64_t GetLong(std::string_view key, int64_t fallback) { return Get(key, fallback); }
uint64_t GetULong(std::string_view key, uint64_t fallback) { return Get(key, fallback); }
float GetFloat(std::string_view key, float fallback) { return Get(key, fallback); }
bool GetBool(std::string_view key, bool fallback) {
  auto text = Find(key);
  return text ? *text == "True" || *text == "true" : fallback;
}

bool HasKey(std::string_view key) { return Settings::Get().Has(GetHash(key)); }
void DeleteKey(std::string_view key) { Settings::Get().Delete(GetHash(key)); }

void DeleteAll() {
  auto& settings = Settings::Get();
  std::vector<std::pair<const char*, std::string>> kept;
  for (auto& password : {core::kSavePassword, kSettingsKey, kSettingsStart}) {
    if (settings.Has(password.setting)) kept.emplace_back(password.setting, password.Current());
  }
  settings.DeleteAll();
  for (auto& [name, text] : kept) settings.SetText(name, text);
}

void Save() { (void)Settings::Get().Flush(); }

std::string GetHash(std::string_view key) { return core::LowerHex(core::Hash(core::Digest::Md5, key)); }

}  // namespace PlayerPrefsEncrypt
