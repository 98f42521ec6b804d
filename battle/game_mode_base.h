// What the tables say about the rooms of a run: those of a chapter, or those of an activity.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class GameModeBase {
 public:
  virtual ~GameModeBase() = default;

  // --- of the whole run ---
  virtual int GetMaxLayer() const = 0;  // rooms after the entrance
  // The maps that a room is drawn from, by how often it has been passed.
  virtual std::vector<std::string> GetTmxIds(int roomid, int roomcount) const = 0;

  // --- of the room that is played ---
  virtual std::vector<std::string> GetMonsterTmxAttributes() const = 0;  // modifiers of its monsters,
  virtual std::vector<std::string> GetMapAttributes() const = 0;         // of its goods and traps
  virtual int64_t GetMapStandardDefence() const = 0;
};

// The chapter that is chosen.
class GameModeLevel : public GameModeBase {
 public:
  int GetMaxLayer() const override;
  std::vector<std::string> GetTmxIds(int roomid, int roomcount) const override;
  std::vector<std::string> GetMonsterTmxAttributes() const override;
  std::vector<std::string> GetMapAttributes() const override;
  int64_t GetMapStandardDefence() const override;
};

// The activity that is chosen.
class GameModeGold1 : public GameModeBase {
 public:
  int GetMaxLayer() const override;
  std::vector<std::string> GetTmxIds(int roomid, int roomcount) const override;
  std::vector<std::string> GetMonsterTmxAttributes() const override;
  std::vector<std::string> GetMapAttributes() const override;
  int64_t GetMapStandardDefence() const override;
};
