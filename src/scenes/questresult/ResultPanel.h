#pragma once

#include "data/user/UserDataObject.h"
#include "engine/Layer.h"
#include "scenes/questresult/ResultCounter.h"

namespace engine {
class Sprite;
}
class HeaderMenu;
class RZLabelAtlas;
class RZSSPlayer;
namespace QuestResult {
struct FinishReply;
}

// Counts up what a quest has earned: money, experience with the levels on the way, and the points
// of an event. The header counts with it.
class ResultPanel : public engine::Layer {
public:
    static ResultPanel* create(const QuestResult::FinishReply& result, HeaderMenu& header);
    bool init(const QuestResult::FinishReply& result, HeaderMenu& header);
    using Layer::init;

    // ---- each adds a frame and tells whether that is over ----
    bool countMoney(int64_t target);
    enum class Experience { Counting, LevelUp, Over };
    Experience countExperience(int64_t target);
    bool countEventPoints();

    // ---- after a quest of two players ----
    // Marks the number as raised by the bonus for playing together.
    void showCoopBonus(bool isMoney);
    bool countStones();
    bool countMedals();

    void highlightMoney(bool isYellow);
    // Skills have raised the number: a flash, then a mark that stays.
    void beginIncrease(bool isMoney);
    bool endIncrease(bool isMoney);
    // The limits that the level brings, for the level that was reached last.
    std::string getLevelUpText() const;
    // Jewels of a first clear join those in the header.
    void showFirstClearJewels();

    void update(float dt) override;

private:
    void addNumbers();
    void addAnimations();
    void addEventPoints();
    void holdUntold();
    int getJewelsBefore() const;
    void showMoney();
    void showExperience(int64_t experience, float rate, int64_t rest);
    void countNothingYet();
    void takeLevel(size_t level);
    void beginEventBonus();
    void arrangeForCoop();
    struct CoopCounter {
        ResultCounter counter;
        int luck = 0;
        engine::Point place;
        RZLabelAtlas* label = nullptr;  // a child
    };
    bool countWithLuck(CoopCounter& counter, float raised);

    const QuestResult::FinishReply* m_result = nullptr;
    HeaderMenu* m_header = nullptr;
    UserDataObject m_user;  // as the header shows him
    // What the player hears of later, in popups of this screen or elsewhere.
    HeldBack::Figures m_held;
    size_t m_level = 1;

    ResultCounter m_money;
    ResultCounter m_experience;
    ResultCounter m_points;
    CoopCounter m_stones;
    CoopCounter m_medals;
    bool m_isBonusRunning = false;
    bool m_hasBonusRun = false;

    // Children.
    struct Increase {
        RZSSPlayer* flash = nullptr;
        RZSSPlayer* mark = nullptr;
    };
    engine::Sprite* m_base = nullptr;
    engine::Sprite* m_gaugeBase = nullptr;
    RZLabelAtlas* m_moneyLabel = nullptr;
    RZLabelAtlas* m_experienceLabel = nullptr;
    RZLabelAtlas* m_restLabel = nullptr;
    RZLabelAtlas* m_pointsLabel = nullptr;
    engine::Sprite* m_gauge = nullptr;
    RZSSPlayer* m_coins = nullptr;
    Increase m_moneyIncrease;
    Increase m_experienceIncrease;
};
