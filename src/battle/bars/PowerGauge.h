#pragma once

#include <string>

#include "engine/ProgressTimer.h"

class RZLabelAtlas;
class RZSSPlayer;

namespace engine {
class Sprite;
}

namespace Quest {

class Actor;
class BattleRun;

// The power that a captain gathers to change his form, on his chip: by well timed taps ("gear"), or
// with each attack ("renko").
class PowerGauge {
public:
    enum class Of { Gear, Renko };

    PowerGauge(engine::Node& chip, Of kind);
    // Whether the character's skill as captain needs one.
    static bool isOf(const Actor& actor, Of kind);

    // Once a tick. What he gains flies to the gauge, which lies at this point of the screen.
    void update(BattleRun& run, const Actor& actor, const engine::Point& place);
    // How bright the chip is. The gauge stays bright while it shows something.
    void dim(const BattleRun& run, const Actor& actor, int brightness);

private:
    // The character's form, of those that change the gauge.
    int formOf(const Actor& actor) const;
    // Which circle is shown: a pale one for who can't use it, and three that grow.
    int levelOf(const Actor& actor, int power, int most) const;
    void showLevel(int level);
    // Plays an animation over the gauge, once or until another one takes its place.
    void play(const std::string& file, bool repeats);
    void playChange(int before, int arrived, int most, bool isStrongest);
    void playUsual(const Actor& actor, bool isFull);
    void showLogo(const std::string& file, bool repeats);
    bool isPlayingChange() const;
    void showNumber(int power, int most, bool isStrongest);

    engine::Node& m_chip;
    Of m_kind;
    engine::Node* m_node;
    // Behind the circle; only one kind has both.
    engine::Sprite* m_base = nullptr;
    engine::Sprite* m_frame = nullptr;
    engine::Ref<engine::ProgressTimer> m_gauge;
    RZLabelAtlas* m_number = nullptr;
    // Takes the other number's place in the strongest form.
    RZLabelAtlas* m_redNumber = nullptr;
    RZSSPlayer* m_player = nullptr;
    std::string m_playing;
    bool m_repeats = false;
    RZSSPlayer* m_logo = nullptr;
    std::string m_logoFile;
    int m_level = -1;
    // What the character had, and what has arrived here.
    int m_known = -1;
    int m_shown = -1;
    bool m_wasStrongest = false;
    int m_brightness = 255;
};

}  // namespace Quest
