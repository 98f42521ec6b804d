#include "engine/video/film.h"

#include <dlfcn.h>

#include <filesystem>
#include <stdexcept>

namespace engine {
namespace {

using Open = Film* (*)(const std::string& file, Film::Track track);

// It lies beside the program, or above it as tools and tests do.
Open LoadModule() {
  std::error_code fault;
  auto folder = std::filesystem::read_symlink("/proc/self/exe", fault).parent_path();
  for (int i = 0; i < 3; ++i, folder = folder.parent_path()) {
    auto file = folder / "libfilm.so";
    if (!std::filesystem::exists(file, fault)) continue;
    void* module = dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL);
    void* open = module ? dlsym(module, "OpenFilmTrack") : nullptr;
    if (!open) throw std::runtime_error(std::string("films cannot be read: ") + dlerror());
    return reinterpret_cast<Open>(open);
  }
  throw std::runtime_error("films cannot be read: libfilm.so is missing");
}

}  // namespace

std::unique_ptr<Film> OpenFilm(const std::string& file, Film::Track track) {
  static const Open open = LoadModule();  // again with the next film, if it could not be
  return std::unique_ptr<Film>(open(file, track));
}

}  // namespace engine
