// Stored settings that a curious player shall not read or change: names hashed, values enciphered. Main thread only.
// A missing entry, or one that does not decipher, answers the fallback; a text that is no such value answers 0.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace PlayerPrefsEncrypt {

void SetString(std::string_view key, std::string_view value);
void SetInt(std::string_view key, int value);
void SetUInt(std::string_view key, uint32_t value);
void SetLong(std::string_view key, int64_t value);
void SetULong(std::string_view key, uint64_t value);
void SetFloat(std::string_view key, float value);
void SetBool(std::string_view key, bool value);

std::string GetString(std::string_view key, std::string_view fallback = {});
int GetInt(std::string_view key, int fallback = 0);
uint32_t GetUInt(std::string_view key, uint32_t fallback = 0);
int64_t GetLong(std::string_view key, int64_t fallback = 0);
uint64_t GetULong(std::string_view key, uint64_t fallback = 0);
float GetFloat(std::string_view key, float fallback = 0);
bool GetBool(std::string_view key, bool fallback = false);

bool HasKey(std::string_view key);
void DeleteKey(std::string_view key);
void DeleteAll();  // plain settings too, all but the passwords
void Save();

std::string GetHash(std::string_view key);  // the name under which the entry stands among the plain settings

}  // namespace PlayerPrefsEncrypt
