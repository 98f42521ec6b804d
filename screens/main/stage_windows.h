// Chapters: the list from which the player chooses one, and the moment in which a new one opens.
#pragma once

struct UnlockStageProxy {
  static constexpr const char* NAME = "UnlockStageProxy";
  struct Transfer {
    int StageID = 0;
  };
};
