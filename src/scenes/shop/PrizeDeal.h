#pragma once

#include <functional>

#include "data/shop/ExchangeStore.h"
#include "framework/core/WeakPointer.h"
#include "scenes/shop/StoreLook.h"
#include "ui/popup/Popup.h"

class RZNormalScene;
class RZSceneBase;

// How the player buys a prize: what it is and how many, "really?", the purchase, and what has come.
// A member of the screen or layer that sells.
class PrizeDeal : public WeakTarget {
public:
    struct Use {
        RZNormalScene& screen;
        const ExchangeStore& store;
        const StoreTexts& texts;
        // Where a prize says how many pieces one purchase brings; null where it is always one.
        const rzlayout::Layout* quantity = nullptr;
        bool choosesNumber = true;  // and is asked "really?"
        bool hasChances = false;
        // Makes the store anew, for who comes back with a larger box.
        std::function<RZSceneBase*()> comeBack;
        std::function<void()> bought;
        // The prize may have been sold all the same: the store has to be fetched anew.
        std::function<void()> failed;
    };
    explicit PrizeDeal(Use use) : m_use(std::move(use)) {}

    void ask(const MstPrizeExchangeModel::Offer& offer);

private:
    const MstPrizeExchangeModel& prize() const { return m_offer.exchange; }
    engine::Node* createChoice();
    std::vector<PopupRow> createPrice(bool isAffordable);
    PopupRow createPriceOfOne() const;
    bool hasRoom() const;
    void decide();
    void confirm();
    void buy();
    void finished(ASYNC_RESULT result, uint64_t newCharacter);
    void showResult(uint64_t newCharacter);

    const Use m_use;
    MstPrizeExchangeModel::Offer m_offer;
    int m_number = 1;
};
