/*
 * Keeps the results of packing jobs as files, so that a job with the same stamp can be answered
 * without being done again. Find and Keep meet at a name made from the job and a sum over its
 * stamp and the makers, so a change in either leads to another file instead of an outdated one.
 * Tidy removes the files that were unused longest. Without a folder nothing is found or kept.
 */
#include "tools/pack/cache.h"

#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <vector>

#include "engine/files.h"

namespace pack {
namespace fs = std::filesystem;

uint64_t Hash(std::string_view bytes, uint64_t hash) {
  for (unsigned char c : bytes) hash = (hash ^ c) * 0x100000001b3u;
  return hash;
}

// Always 16 digits for 64 bits, which is what the fixed head in Find counts on.
static std::string Hex(uint64_t number) {
  char text[17];
  std::snprintf(text, sizeof text, "%016llx", static_cast<unsigned long long>(number));
  return text;
}

std::string Cache::UsualFolder() {
  const char *caches = std::getenv("XDG_CACHE_HOME"), *home = std::getenv("HOME");
  if (caches && *caches == '/') return std::string(caches) + "/tolvane";
  return home && *home == '/' ? std::string(home) + "/.cache/tolvane" : std::string();
}

Cache::Cache(std::string folder, uint64_t most) : folder_(std::move(folder)), most_(most) {
  std::string makers = PACKER_CODE;  // a sum over the packer's sources
  // A changed program gives new names to all entries; one that is not installed adds nothing.
  for (const char* program : {"/usr/bin/rsvg-convert", "/usr/bin/sox", "/usr/bin/ffmpeg"}) {
    std::error_code fault;
    auto changed = fs::last_write_time(program, fault);
    if (!fault) makers += " " + std::to_string(changed.time_since_epoch().count());
  }
  makers_ = Hash(makers);
  if (!folder_.empty() && engine::MakeFolders(folder_)) folder_.clear();
}

std::string Cache::PathOf(std::string job, const std::string& stamp) const {
  // A slash would ask for a folder inside the cache.
  std::replace(job.begin(), job.end(), '/', '.');
  return folder_ + "/" + job + "-" + Hex(Hash(stamp, makers_));
}

// A sum of the rest, how long the lines are, the lines, the bytes.
std::optional<Cache::Entry> Cache::Find(const std::string& job, const std::string& stamp) const {
  std::string path = folder_.empty() ? "" : PathOf(job, stamp), text;
  if (path.empty() || engine::ReadFile(path, text)) return {};
  constexpr size_t kHead = 32;
  // The sum covers all behind itself, so a damaged or shortened file counts as not found.
  if (text.size() < kHead || text.substr(0, 16) != Hex(Hash(std::string_view(text).substr(16)))) return {};
  size_t lines = std::strtoull(text.substr(16, 16).c_str(), nullptr, 16);
  std::error_code fault;  // it cannot be marked as used in a folder of somebody else's
  fs::last_write_time(path, fs::file_time_type::clock::now(), fault);
  return Entry{text.substr(kHead, lines), text.substr(std::min(kHead + lines, text.size()))};
}

void Cache::Keep(const std::string& job, const std::string& stamp, const Entry& entry) {
  if (folder_.empty()) return;
  std::string path = PathOf(job, stamp), rest = Hex(entry.lines.size()) + entry.lines + entry.bytes;
  // Others may read or write the same at this moment.
  std::string beside = path + "~" + std::to_string(getpid());
  // Renaming replaces the file in one step, so a reader never sees half an entry.
  if (engine::WriteFile(beside, Hex(Hash(rest)) + rest) || engine::RenameFile(beside, path)) {
    (void)engine::DeleteFile(beside);
  } else {
    ++kept_;
  }
}

void Cache::Tidy() const {
  if (kept_ == 0) return;
  struct File {
    fs::file_time_type used;
    uint64_t size;
    fs::path path;
  };
  std::vector<File> files;
  uint64_t all = 0;
  std::error_code fault;
  for (fs::directory_iterator i(folder_, fault), end; !fault && i != end; i.increment(fault)) {
    std::error_code gone;  // another packer tidies, too
    File file{i->last_write_time(gone), i->file_size(gone), i->path()};
    if (gone) continue;
    all += file.size;
    files.push_back(std::move(file));
  }
  if (all <= most_) return;
  std::ranges::sort(files, {}, &File::used);
  for (const File& file : files) {
    // Goes down to four fifths, so that the next few entries do not call for tidying again: with a
    // limit of 500 it stops at 400.
    if (all <= most_ / 5 * 4) break;
    if (fs::remove(file.path, fault)) all -= file.size;
  }
}

}  // namespace pack
