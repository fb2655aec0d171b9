#pragma once

#include <optional>

#include "data/coop/CoopRequests.h"
#include "data/quest/QuestInfo.h"
#include "scenes/coop/CoopEntrance.h"
#include "scenes/coop/CoopScene.h"

class CoopHeader;
class RowList;
class RZCommonButton;

// Rooms that wait for a second player: those of a quest, or those of friends and of the alliance.
class CoopRoomsScene : public CoopScene {
public:
    CoopRoomsScene() = default;
    explicit CoopRoomsScene(const QuestInfo& quest) : m_quest(quest) {}

    void initAppearance() override;
    void update(float dt) override;

protected:
    void backButtonPressed() override;

private:
    struct Row {
        CoopRoomEntry room;
        QuestInfo quest;
    };

    void addButtons();
    void load();
    void show(ASYNC_RESULT result, CoopRequests::Entries rooms);
    engine::Node* createRow(const Row& row) const;
    void join(const Row& row);
    void makeRoom();
    void findByPasscode();
    void playWithAnybody();
    void depart();
    void enter(const CoopEntrance::Request& request, const std::string& failure);
    void openLobby(CoopRoom room);

    std::optional<QuestInfo> m_quest;
    std::vector<Row> m_rows;
    int64_t m_reloadAt = 0;  // milliseconds; 0 while it can be tapped
    // Children.
    CoopHeader* m_header = nullptr;
    RowList* m_list = nullptr;
    engine::Node* m_empty = nullptr;
    RZCommonButton* m_reload = nullptr;
};
