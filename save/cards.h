// Talents: one record for each of the game, and the draws that raise them.
//
// A draw is one step with its price (growth.h):
//
//   if (CardOne* card = DrawCard()) …   already at its new level
#pragma once

#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/callback.h"
#include "save/drop_chain.h"

namespace GameProtocol {
struct CEquipmentItem;
}
namespace TableTool {
struct Skill_slotout;
}

namespace LocalSave {

struct CardOne {
  int CardID = 0;
  int level = 0;  // 0: not owned
  int HaveCount = 0;

  template <class C>
  void Columns(C& c) {
    c("CardID", CardID)("level", level)("HaveCount", HaveCount);
  }

  const TableTool::Skill_slotout* data() const;
  bool Unlock() const { return level > 0; }
  bool IsMaxLevel() const;
  // One card gives several attributes.
  std::string GetTypeName(int index) const;
  std::string GetAttribute(int index, int addlevel) const;  // "120", "7.5%"
  std::string GetCurrentAttribute(int index) const { return GetAttribute(index, std::max(level, 1) - 1); }
  std::string GetNextAttribute(int index) const { return GetAttribute(index, level); }
  static std::string GetValue(const std::string& text);  // "1500f" is 1.5
  std::string ToString() const;
};

struct CardData : LocalSaveBase {
  std::map<int, CardOne> mList;

  template <class C>
  void Columns(C& c) {
    c("mList", mList);
  }
  void Init();  // start-up
  int GetIndex(const CardOne& card) const;
};

// What draws cost, by how many were bought.
struct FakeCardCost : LocalSaveBase {
  int count = 0;
  int fakerid = 1;  // row of the price

  template <class C>
  void Columns(C& c) {
    c("count", count)("fakerid", fakerid);
  }
  void InitCount(int draws);
  void AddCount();
};

// Where the next card comes from.
struct DropCard : DropChain {
  static constexpr int kFirst = 1001;
  DropCard() { row = kFirst; }

  template <class C>
  void Columns(C& c) {
    c("count", count)("dropid", row);
  }
};

std::map<int, CardOne>& GetCards();
std::vector<CardOne*> GetCardsList();
std::vector<CardOne*> GetWearCards();  // the owned ones: they change the hero
CardOne* GetCardByID(int id);
int GetCardsCount();
bool Card_Have(int id);
bool GetNoCard();
bool GetCardMaxLevel(int id);  // true for what is no card
bool Card_GetAllMax();

CardOne& AddCard(int id, int count);  // a level more
engine::CallbackList<void()>& CardUpdateEvent();

int Card_GetRandomGold();  // the price of the next draw
int Card_GetNeedLevel();   // the level that a player needs for it
int Card_GetRandomCount();
inline int Card_GetLevel() { return Card_GetRandomCount(); }
// What a draw is made of.
std::optional<TableTool::DropData> Card_GetRandomOnly();  // none: every card is at its highest level
CardOne& Card_ReceiveCard(const TableTool::DropData& drop);
CardOne* Card_GetRandom();  // rolled and received in one
void GetCardSucceed();      // the next one comes from further on

// The game server's cards and its count of draws, at login.
void Card_Set(std::span<const GameProtocol::CEquipmentItem> items);
void DropCard_Init(int draws);

// The card that fills the idle harvest.
constexpr int Card_GetHarvestID() { return 108; }
int Card_GetHarvestLevel();
bool Card_GetHarvestAvailable();
int Card_GetHarvestGold();  // a minute

}  // namespace LocalSave
