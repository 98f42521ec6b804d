// A phone with the whole game on it, and a game server that it knows.
#pragma once

#include <gtest/gtest.h>

#include "app/driver.h"
#include "core/game_node.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/settings.h"
#include "props/game_server.h"
#include "save/doors.h"
#include "save/local_save.h"
#include "save/login.h"
#include "server/net_manager.h"
#include "tests/harness/game.h"

namespace test {

class Phone {
 public:
  // `settings`: what it knows of the server.
  Phone(std::string folder, const std::map<std::string, std::string>& settings) : folder_(std::move(folder)) {
    engine::Files files(folder_);
    engine::Settings stored(files.Path("settings.xml"));
    for (auto& [name, value] : settings) stored.SetText(name, value);
  }
  void Start() { game = std::make_unique<Driver>(engine::EngineOptions{PACKED_CONTENT, folder_, false, 720, 1280}); }
  void Quit() { game.reset(); }

  // Frame by frame. The network and the disk live in real time: while somebody waits for them, a frame takes at least
  // half a millisecond.
  template <class F>
  bool Until(double seconds, F holds) {
    for (int i = 0; i < int(seconds * 60); ++i) {
      if (holds()) return true;
      game->Frames(1);
      if (Sends() || LocalSave::Player::Get().thread.Writing())
        std::this_thread::sleep_for(std::chrono::microseconds(500));
    }
    return holds();
  }
  static bool Sends() { return GameNode::m_Net.Existing() && GameNode::m_Net->Get<Vyx::Net::HTTPSendClient>(); }
  void Wait(double seconds) {
    Until(seconds, [] { return false; });
  }
  // As another player.
  void SignIn(const std::string& user) {
    LocalSave::SetUserID(LocalSave::LoginType::eGP, user, user);
    LocalSave::DoLogin(LocalSave::GameServer::Mode::eUDP, {});
  }
  std::string Queue(uint64_t account) const {  // what stands in its file
    LocalSave::Player::Get().thread.Flush();
    return FileUtils::Get().GetXmlFileString(Vyx::Net::NetCaches::GetFileName(account));
  }

  std::unique_ptr<Driver> game;

 private:
  std::string folder_;
};

// What a run brings.
inline GameProtocol::CReqItemPacket Win(int gold, int thing = 0) {
  TableTool::Drops won{{TableTool::PropType::eCurrency, TableTool::Gold, gold}};
  if (thing) won.emplace_back(TableTool::PropType::eEquip, thing, 1);
  auto packet = Vyx::Net::NetManager::GetItemPacket(LocalSave::Give(won));
  packet.m_nPacketType = packet.EBattleType;
  return packet;
}

}  // namespace test
