#include "data/raid/VinclaBattleEventDataManager.h"

#include "framework/core/Log.h"

VinclaBattleEventDataManager& VinclaBattleEventDataManager::getInstance() {
    static VinclaBattleEventDataManager instance;
    return instance;
}

bool VinclaBattleEventDataManager::isEventActive() const {
    const auto event = displayableEvents.current();
    return event && isOpen(Clock::wallSeconds(), *event);
}

bool VinclaBattleEventDataManager::hasSentRequestAttentionAllEvent() const {
    notBuilt("calls for help in raids");
    return false;
}
