#pragma once

#include <string>
#include <vector>

#include "engine/Geometry.h"
#include "text/FontCodes.h"
#include "ui/animation/RZSSPlayer.h"

// What a cut-in consists of. Times are marks of its animation; one that isn't there never comes.
namespace Quest {

// One more animation, before or behind the first one.
struct CutInLayer {
    std::string file;
    RZSSTextureChangeData pictures = {};
    // Below 0: behind.
    int depth = 1;
    // It comes at this mark or some ticks before it; without one it is there from the beginning.
    std::string from = {};
    int lead = 0;
    std::string until = {};
    int untilLead = 0;
    // From this mark on it rests at its last frame.
    std::string restsFrom = {};
    // The mark in its own animation from which it is played.
    std::string begin = {};
    // It begins at the same frame as the first animation.
    bool isInStep = false;
    // The cut-in goes with the first of these that is over, and not before.
    bool isLast = false;
    // It isn't seen; others follow its parts.
    bool isGuide = false;
};

// Where something is and when: it follows parts of the animation, or of the last guide.
struct CutInPath {
    std::vector<std::string> parts;
    engine::Point offset = {};
    // Also how it is turned, how large it is and how much of it is seen.
    bool copiesPart = false;
    bool followsGuide = false;
    std::string from = {};
    std::string until = {};
};

struct CutInPicture {
    std::string file;
    CutInPath path;
    // Without a mask it is seen whole; behind one it has this place and size.
    std::string mask = {};
    engine::Point place = {};
    float scale = 1;
    int depth = -10;
};

struct CutInWords {
    // Two lines at most.
    std::string text;
    CutInPath path = {{"null"}};
    float y = 0;
    float angle = -6;
    FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_16_B;
    FontCodes::FONT_COLOR color = FontCodes::FONT_COLOR_NORMAL;
    // With a width they fill as many rows as they need, and may have tags.
    float width = 0;
};

struct CutInLook {
    std::string file;
    RZSSTextureChangeData pictures = {};
    // Behind the characters, if the animation asks for it.
    std::string background = {};
    std::vector<CutInLayer> layers = {};
    std::vector<CutInPicture> masked = {};
    std::vector<CutInWords> words = {};
    // The field behind it darkens, or is dark already.
    enum class Field { Bright, Darkens, Dark } field = Field::Bright;
    bool fadesIn = false;
    // So many characters arrive, each with a sound.
    int arrivals = 0;
    std::string sound = "se_quest_skill_max.ogg";
    std::string voice = {};
    std::string voiceMark = {};
    // The music is low until this mark, or until a layer reaches it.
    std::string lowersMusicUntil = {};
    // It begins a few ticks before this mark.
    std::string begin = {};
    int beginLead = 0;

    // Two taps within the window lead on.
    bool isSkippable = true;
    int tapWindow = 10;
    int fadeTicks = 10;
    // Taps count from this frame on.
    int skipFrom = 0;
    // They lead to this mark; without one to the moment at which the cut-in strikes.
    std::string skipTo = {};
    // After that two more lead to the end, and at once if the mark isn't there.
    bool skipsToEnd = false;
    // Nothing of it is seen any more when it was skipped.
    bool hidesWhenSkipped = false;

    // It is neither seen nor heard, and begins where it strikes.
    bool isHidden = false;
    // Only the moment at which it strikes is seen.
    bool isCut = false;
    // Nothing happens for so long.
    int ticksBefore = 0;
    // In auto play it is cut short; 0: it isn't.
    int mostTicks = 0;
};

}  // namespace Quest
