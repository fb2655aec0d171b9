#pragma once

#include <functional>
#include <vector>

#include "data/event/EventStanding.h"
#include "resources/HeldResources.h"
#include "scenes/raid/RaidDeparture.h"
#include "scenes/raid/RaidEntries.h"
#include "scenes/raid/RaidNews.h"
#include "scenes/raid/RaidScreen.h"
#include "scenes/raid/RaidVisit.h"

class BossFlag;
class SelectionStrip;

// A raid: its quests and bosses in a strip, what happened since the player was here, and the ways
// to all that belongs to it. It takes touches only while nothing else goes on.
class RaidScene : public RaidScreen {
public:
    RaidScene() = default;
    explicit RaidScene(RaidVisit visit) : m_visit(std::move(visit)) {}

    void update(float dt) override;
    bool beforeRecoveryCallback() override;

    const RaidState& getState() const { return m_state; }
    // Null when the strip lacks that quest.
    const RaidEntry* findEntry(int eventQuestId) const;
    void moveTo(int eventQuestId);
    // Shows what is known now.
    void refresh();
    // Asks the server for everything, and begins again with what it tells.
    void askAnew();
    void readNews(const std::function<void()>& then);
    // Shows a boss's return in place of the plates; null ends it.
    void showRise(engine::Node* stage);

    void help(const RaidCall& call) { m_departure.choose(call); }

private:
    // ---- before there is something to see ----
    void begin() override;
    void findEvent();
    void ask();
    void loadPictures();
    void build();
    void open();
    void tellNews();
    void newsTold(bool hadNews);

    // ---- what is seen ----
    void addStrip();
    void look(size_t index);
    void addBoard();
    engine::Node* createPlate(size_t index);

    // ---- what the player taps ----
    void showHelp();
    void showCalls();
    void pressTurbo(const RaidEntry& entry);
    void askForTurbo(const RaidEntry& entry);
    void explainTurbo(const std::function<void()>& then);
    void raise(const RaidEntry& entry);

    void newsRead();
    void endEvent();
    bool hasExpiredCall() const;

    RaidVisit m_visit;
    RaidState m_state;
    EventStanding m_standing;
    std::vector<RaidEntry> m_entries;
    HeldResources m_pictures;
    RaidNews m_news{*this};
    RaidDeparture m_departure{*this};
    bool m_hasEnded = false;
    bool m_knowsOfCall = false;
    bool m_isAskingForTurbo = false;
    std::function<void()> m_afterNews;
    // Children.
    BossFlag* m_flag = nullptr;
    SelectionStrip* m_strip = nullptr;
    engine::Node* m_board = nullptr;
    engine::Node* m_rise = nullptr;
};
