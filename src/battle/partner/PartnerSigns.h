#pragma once

#include "battle/elements/BaseScreenElement.h"
#include "engine/Sprite.h"

namespace engine {
class AtlasLabel;
}

namespace Quest {

// A plate over the chips while the partner plays, with his name.
class PartnersTurnMask : public BaseScreenElement {
public:
    explicit PartnersTurnMask(BattleRun& run);

    void tick() override;
};

// How many seconds are left of the turn: the own one, then that of the partner.
class TurnSeconds : public BaseScreenElement {
public:
    explicit TurnSeconds(BattleRun& run);

    void tick() override;

private:
    int secondsLeft() const;

    // A child; null when the font is missing.
    engine::AtlasLabel* m_number;
    int m_shown = -1;
    // It stays for a moment at 0.
    int m_linger = 0;
};

// Lets the player give his turn to the partner.
class SkipButton : public BaseScreenElement {
public:
    explicit SkipButton(BattleRun& run);

    void tick() override;
    bool message(const Message& message) override;

private:
    bool mayBeUsed() const;

    engine::Ref<engine::Sprite> m_button;
    // After the partner's turn it comes back a little later.
    int m_hidden = 0;
};

// What the player is told about a partner who isn't there yet, is silent, or has come back.
class PartnerNotice : public BaseScreenElement {
public:
    explicit PartnerNotice(BattleRun& run);

    void tick() override;

private:
    enum class Kind { None, Loading, Silent, Returned };

    Kind due();
    void show(Kind kind);

    Kind m_kind = Kind::None;
    int m_progress = 0;
    int m_returns = 0;
    int m_alerts = 0;
    int m_signsOfLife = 0;
    // What he is told for so many more ticks.
    Kind m_news = Kind::None;
    int m_ticks = 0;
};

}  // namespace Quest
