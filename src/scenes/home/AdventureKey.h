#pragma once

#include "db/models/master/home/MstUnlockLevelModel.h"
#include "engine/Node.h"
#include "ui/frame/HeaderType.h"

namespace rzlayout {
class Layout;
}
class HeaderMenuStamina;
class UserDataObject;

// One of the adventure menu's keys to what comes and goes, with all that tells what is on now. Its
// middle lies at its position.
class AdventureKey : public engine::Node {
public:
    enum KIND { MAP_GAME, VINCLA_BATTLE, MULTI_BATTLE };

    static AdventureKey* create(KIND kind);
    bool init(KIND kind);
    using Node::init;

    KIND getKind() const { return m_kind; }
    MstUnlockLevelModel::UNLOCK_CATEGORY getCategory() const;
    // Without an event there is nothing to go to.
    bool isEnabled() const { return m_isEnabled; }

    // Null once the key is open.
    engine::Node* getLock() const { return m_lock; }
    void open();

    void updateUserData(const UserDataObject& user);
    // Adds or removes the bonus, which may begin or end while the game runs.
    void refreshBonus();

private:
    void drawAll();
    void addSign(const rzlayout::Layout& layout, const engine::Point& corner);
    void drawLocked();
    void drawMapGame();
    void addExpedition();
    void drawVinclaBattle();
    void drawMultiBattle();
    void disable(const rzlayout::Layout& cover);

    engine::Node* add(const rzlayout::Layout& layout, float scale = 1);
    void addRunning(const rzlayout::Layout& effect, const rzlayout::Layout& balloon);
    void addStamina(HEADER_TYPE type, const rzlayout::Layout& plate, const engine::Point& shift);

    KIND m_kind = MAP_GAME;
    bool m_isLocked = false;
    bool m_isEnabled = true;
    // Children.
    engine::Node* m_lock = nullptr;
    HeaderMenuStamina* m_stamina = nullptr;
    engine::Node* m_bonus = nullptr;
};
