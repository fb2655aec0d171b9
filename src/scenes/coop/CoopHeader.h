#pragma once

#include <functional>
#include <string>

#include "engine/Layer.h"

namespace engine {
class Sprite;
}
class HeaderMenuStamina;
class QuestInfo;
class RZNormalScene;

// The bar at the top of the event's screens: medals and stamina beside what the screen is about.
class CoopHeader : public engine::Layer {
public:
    enum class Back { Return, Dissolve, Leave };

    // Shows the captain and the time that is left.
    static CoopHeader* createForTop(RZNormalScene& screen);
    static CoopHeader* create(RZNormalScene& screen, const std::string& title,
                              std::function<void()> back);
    // Shows what the quest costs.
    static CoopHeader* create(RZNormalScene& screen, const QuestInfo& quest,
                              std::function<void()> back);

    bool init(RZNormalScene& screen);
    using Layer::init;

    void setBackButton(Back look, bool isEnabled);
    // "needed" is what a quest costs, or 0 when the player only wants to recover.
    void offerStamina(int needed, std::function<void()> recovered = {});

private:
    void addCaptain();
    void addTitle(const std::string& title, std::function<void()> back);
    void addFigure(int figure, float x);
    void addMedals();
    void addStamina(bool canHeal);

    RZNormalScene* m_screen = nullptr;
    std::function<void()> m_back;
    // Children.
    engine::Sprite* m_bar = nullptr;
    engine::Node* m_backButton = nullptr;
    HeaderMenuStamina* m_stamina = nullptr;
};
