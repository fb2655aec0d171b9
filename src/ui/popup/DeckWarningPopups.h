#pragma once

#include <functional>
#include <vector>

#include "ui/widgets/TapAction.h"

class RZPopupWindow;
struct Popup;

// What becomes of the player's crews when a character costs more, or stands in several.
namespace UtilityForPopup {

// Kinds of crews, as bits.
enum DECK_COST_OVER : int {
    DECK_COST_OVER_NORMAL = 1,
    DECK_COST_OVER_ARENA_ATTACK = 2,
    DECK_COST_OVER_ARENA_DEFENCE = 4,
    DECK_COST_OVER_MAP_GAME = 8,
    DECK_COST_OVER_GRAND_PARTY = 16,
    DECK_COST_OVER_ALLIANCE_RAID = 32,
    DECK_COST_OVER_MULTI_QUEST = 64,
    DECK_COST_OVER_ALLIANCE_ARENA = 128,
    DECK_COST_OVER_ALL = 255,
};
// Before a character evolves. Null without a kind.
RZPopupWindow* createZurovezEraroDeckCostOverConfirmPopup(int kinds, const TapAction& yesAction,
                                                          const TapAction& noAction, int priority);
// Characters had to leave the crew that defends.
RZPopupWindow* createZurovezEraroDeckCostOverPopup(const TapAction& editAction,
                                                   const TapAction& closeAction, int priority);
// The crews have to be put together anew.
RZPopupWindow* createZurovezEraroDeffenceDeckCostOverPopup(const TapAction& okAction, int priority);
// The characters stand in several crews for the board-game event.
RZPopupWindow* createMapGameDeckDuplicationErrorPopup(const std::vector<int>& characterIds,
                                                      const TapAction& yesAction,
                                                      const TapAction& noAction, int priority);

// For what a character is to be given away who stands in a crew that the player has stored. That
// crew goes with him.
enum class StoredCrewLoss { PowerUp, Sale, Exchange, Evolution };
Popup createStoredCrewWarning(StoredCrewLoss loss, std::function<void()> yes,
                              std::function<void()> no = {});

}  // namespace UtilityForPopup
