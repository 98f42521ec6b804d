// Several files in one, as archives are downloaded: a list of them in lines of text, then their bytes.
//
//   0000123---------      where the bytes begin, counted from the start of the file
//   2                     how many files
//   4711|||playerprefs    the length and the name of each
//   12|||hero.bin
//   0123456789876543210
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

struct FileItem {
  std::string fileName, path;
  int64_t size = 0;
  bool isArchive = false;  // the first one
};

namespace QUtil {

// `archivePath` goes first when there is such a file. False, with a line in the log, when anything fails.
bool zipFile(const std::string& archivePath, std::vector<std::string> paths, const std::string& outPath);
// Writes the files beside the pack. None when it is damaged; `validate` then tells whether its list was good.
std::optional<std::vector<FileItem>> unZipFile(const std::string& path, bool& validate);

}  // namespace QUtil

namespace CompressFileUtil {

// Whole files. False, with a line in the log, when one cannot be read or written or is damaged.
bool CompressFileLZMA(const std::string& inFile, const std::string& outFile);
bool DecompressFileLZMA(const std::string& inFile, const std::string& outFile);

}  // namespace CompressFileUtil
