// What all stores of the main save file share. A store is a plain record: its Columns are what is saved, everything
// else lives in memory only.
#pragma once

namespace LocalSave {

struct LocalSaveBase {
  void Refresh() const;  // after each change that is to be kept: marks the main save file
};

}  // namespace LocalSave
