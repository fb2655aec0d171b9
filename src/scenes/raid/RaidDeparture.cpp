/*
 * Turns the choice of a quest, or of another player's call, into one outcome: the way to the crew
 * screen, a popup, or a request to the server. A quest goes through judgeDeparture, whose verdict
 * picks the branch, while a call is tested for box room alone. The battle data are made by the
 * free choose functions and travel by value inside the factory handed to leave. Potions and skips
 * wait for the player's answer in a popup before the server is asked.
 */
#include "scenes/raid/RaidDeparture.h"

#include "data/user/StaminaRecovery.h"
#include "data/user/UserDataManager.h"
#include "framework/core/TextFormat.h"
#include "scenes/raid/RaidCrews.h"
#include "scenes/raid/RaidPopups.h"
#include "scenes/raid/RaidRules.h"
#include "scenes/raid/RaidScene.h"
#include "scenes/raid/SkipShow.h"
#include "text/vinclabattle_areaselect.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/FullBox.h"
#include "ui/scene/ScreenEntries.h"

namespace text = rzresource::vinclabattle_areaselect;

namespace {

UserDataObject user() {
    return UserDataManager::getInstance().createUserData();
}

}  // namespace

void RaidDeparture::choose(const RaidEntry& entry) {
    const auto refuse = [this](const rzresource::StringResource& line) {
        m_screen.popups().show(RaidPopups::createNotice(line));
    };
    switch (judgeDeparture(entry, m_screen.getState(), user())) {
    // needsRoom tests the box again and leads to the full box screen itself, so its answer isn't
    // used here.
    case Departure::FullBox: needsRoom(); break;
    case Departure::LacksCoins: refuse(text::NOCOIN_ATTENTION); break;
    case Departure::LacksSuperCoins: refuse(text::NOSUPERCOIN_ATTENTION); break;
    case Departure::LacksStamina: refuse(text::VINCLABATTLE_STAMINA_ZERO); break;
    case Departure::OffersPotion: offerPotion(true); break;
    case Departure::Skips: offerSkips(entry); break;
    case Departure::Starts:
        // The leading :: is needed: a plain choose would find the member, which returns nothing.
        // The capture is filled at once, so the factory doesn't depend on entry when it runs.
        m_screen.leave([raid = ::choose(entry)] { return RaidCrews::createBefore(raid); });
    }
}

void RaidDeparture::choose(const RaidCall& call) {
    if (!needsRoom()) {
        m_screen.leave([raid = ::choose(call)] { return RaidCrews::createBefore(raid); });
    }
}

bool RaidDeparture::needsRoom() {
    // True tells the caller that the screen is already being left, so it must not start a second
    // departure.
    if (BoxRules::quest.allows(user())) {
        return false;
    }
    const int eventId = m_screen.getState().getEventId();
    m_screen.leave([eventId] {
        return ScreenEntries::fullBox.create(
            {BoxRules::quest, [eventId] { return new RaidScene({.eventId = eventId}); }});
    });
    return true;
}

void RaidDeparture::offerPotion(bool isNeeded) {
    const UserDataObject now = user();
    const int potions = now.getVinclaStaminaRecoveryItemNum();
    // Full stamina still lets the item be used, since the test is strict: 5 of 5 goes on to the
    // question, 6 of 5 gets the notice. Without potions the first line is shown, however much
    // stamina there is.
    if (potions <= 0 || now.getCurrentVinclaStamina() > now.getMaxVinclaStamina()) {
        const std::string line =
            potions <= 0 ? std::string(text::NOTHING_STONE)
                         : formatText(text::ALREADY_VINCLABATTLE_STAMINA_RECOVERED.get(), potions);
        m_screen.popups().show(RaidPopups::createNotice(line));
        return;
    }
    const auto drink = [this] {
        askServer(&m_screen, StaminaRecovery::vinclaStaminaRecovery, [this](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_SUCCESS) {
                m_screen.popups().show(
                    RaidPopups::createNotice(text::VINCLABATTLE_STAMINA_RECOVERY_DONE));
            } else if (result == ASYNC_RESULT_IMPORTANT_NEWS) {
                m_screen.readNews([] {});
            }
        });
    };
    // isNeeded changes only the wording of the question; the item and the request stay the same.
    const auto& question = isNeeded ? text::VINCLABATTLE_START_STAMINA_RECOVERY_CONFIRM
                                    : text::VINCLABATTLE_STAMINA_RECOVERY_CONFIRM;
    m_screen.popups().show(
        {.rows = {formatText(question.get(), potions)},
         .buttons = {{text::RECOVERY, drink}, {.label = text::BACK, .isBack = true}}});
}

// ---- quests that are over without a fight -------------------------------------------------------

void RaidDeparture::offerSkips(const RaidEntry& entry) {
    // The popup outlives this call, so its callback takes a copy of entry and not the reference.
    m_screen.popups().show(
        RaidPopups::createSkips({.cost = entry.row.requiredVinclaStamina,
                                 .most = countSkips(entry, user().getCurrentVinclaStamina()),
                                 .chosen = [this, entry](int count) { skip(entry, count); }}));
}

void RaidDeparture::skip(const RaidEntry& entry, int count) {
    askServer(
        &m_screen,
        [id = entry.getEventQuestId(), count](RZHttpAgent& agent, RaidRequests::LootCallback done) {
            RaidRequests::skip(id, count, agent, std::move(done));
        },
        [this, boss = entry.quest.bossCharacterId](ASYNC_RESULT result,
                                                   const RaidRequests::Loot& loot) {
            if (result == ASYNC_RESULT_IMPORTANT_NEWS) {
                // News are read first, and the raid is asked for anew only afterwards; other
                // failures ask at once.
                m_screen.readNews([this] { m_screen.askAnew(); });
            } else if (result != ASYNC_RESULT_SUCCESS) {
                m_screen.askAnew();
            } else {
                m_screen.refresh();
                // loot is copied into the callback, as the reply's reference can't be relied on
                // once the show has ended.
                m_screen.popups().add(
                    SkipShow::create(boss, [this, loot] { RaidPopups::showLoot(m_screen, loot); }));
            }
        });
}
