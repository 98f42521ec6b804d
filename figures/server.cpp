// How long the main thread is held by what the game server answers. Reading the answer happens beside it.
#include "app/driver.h"
#include "engine/resources.h"
#include "figures/figures.h"
#include "net/login.h"
#include "save/login.h"
#include "tables/equipment.h"
#include "tables/registry.h"

void ServerFigures() {
  constexpr size_t kThings = 1000;
  double best = 1e9;
  for (int round = 0; round < 5; ++round) {
    Driver play({engine::Resources::UsualFolder(), {}, false, 720, 1280});
    play.Frames(180);
    const auto& rows = Tables().Equip_equip().GetAllBeans();
    GameProtocol::CRespUserLoginPacket login;
    login.m_nUserRawId = 1;
    login.m_nMaxLayer = 1;  // further than here: it is taken over
    for (size_t i = 0; i < kThings; ++i) {
      login.m_arrayEquipData.push_back({std::to_string(i), i + 1, uint32_t(rows[i % rows.size()].Id), 1, 1});
    }
    best = std::min(best, BestMs(1, [&] {
                      LocalSave::DoLoginCallBack(&login, {});
                      play.Frames(1);
                    }));
  }
  Print("login_1000_new_things_ms", best, "ms");
}
