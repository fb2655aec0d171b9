#pragma once

#include "data/gacha/OfferedGasha.h"
#include "net/http/ServerCall.h"
#include "ui/frame/HeaderType.h"
#include "ui/scene/WaysOut.h"

class RZNormalScene;

// What differs from bar to bar.
struct BarLook {
    // The request that is sent before the bar opens.
    void (*sync)(RZHttpAgent& agent, AsyncCallback done);
    std::vector<OfferedGasha> (*getGashas)(int64_t now);
    HEADER_TYPE header = HEADER_GASHA_MEDAL;
    const char* music = nullptr;  // else that of the gachas
    bool hasShop = false;
    bool hasNotices = false;  // of the shop, of medals that expire
    bool hasDetails = false;  // information and chances
    bool hasHelp = false;     // in place of shop and room for characters
    void (*goBack)(RZSceneBase& bar);
    RZSceneBase* (*create)(bool isOpening);

    static const BarLook& gachas();
    static const BarLook& beginners();
    static const BarLook& festival();
    // Says that the festival is over, and leads to the co-op quests, where its stones came from.
    static void tellFestivalEnd(RZNormalScene& screen);
    // The bar in which that gacha stands.
    static const BarLook& of(const OfferedGasha& gasha);

    // The bar; whoever comes back there needs no opening.
    RZSceneBase* createBar(bool isOpening = false) const { return create(isOpening); }
};
