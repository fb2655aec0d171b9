#include "ui/popup/LoadingShip.h"

#include "data/ship/ShipDataManager.h"
#include "text/common.h"
#include "ui/animation/RZSSPlayer.h"

engine::Node* createLoadingShip() {
    const auto& file = ShipDataManager::hasSolwynShip()
                           ? rzresource::common::LOADING_TITLE_ATTENTION_SOLWYN_ANIM
                           : rzresource::common::LOADING_TITLE_ATTENTION_ANIM;
    return RZSSPlayer::create(file.get(), 0);
}
