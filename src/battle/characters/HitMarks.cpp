/*
 * Reads the start, the finish and the hit frames of an attack from the user data of an animation
 * file, whose name is put together from the actor's combo, tap difficulty and strike.
 */
#include "battle/characters/HitMarks.h"

#include <algorithm>

#include "battle/actors/Actor.h"
#include "framework/core/FileName.h"
#include "ui/animation/RZSSPlayer.h"

namespace Quest {
namespace {

constexpr int kOnlyHit = 10;
constexpr int kMostHits = 10;
// Each hit is shown a frame later, before the next one.
constexpr int kShortestPause = 2;

}  // namespace

HitFrames readHitMarks(const Actor& actor, const std::string& strike) {
    HitFrames marks;
    // Plain attacks share their rhythms; a rush has those of its character.
    const std::string owner = strike.empty() ? "" : actor.fileKey() + "_";
    // With a combo of 5 a plain attack reads "hit_tag_5_", then the difficulty and ".ssd". A rush
    // has the character's key before the number and the strike after the difficulty.
    const std::string file = "hit_tag_" + owner + std::to_string(actor.parameter.combo) + "_" +
                             actor.parameter.tapDifficulty + strike + ".ssd";
    if (const auto* player = isSafeFileName(file) ? RZSSPlayer::create(file, 1) : nullptr) {
        for (int frame = 0; frame < player->getTotalFrame(); ++frame) {
            for (const std::string& text : player->getUserData(frame)) {
                if (text.starts_with("start")) {
                    marks.start = frame;
                } else if (text.starts_with("finish")) {
                    marks.finish = frame;
                } else if (text.starts_with("hit") && marks.count() < kMostHits) {
                    const bool isFirst = marks.frames.empty();
                    // Hits keep at least two frames between them, so marks at 10, 11 and 12 become
                    // 10, 12 and 14. Those after the tenth are dropped.
                    marks.frames.push_back(
                        isFirst ? frame : std::max(frame, marks.frames.back() + kShortestPause));
                }
            }
        }
    }
    // The list is never empty on return, so callers may take its first or last frame.
    if (marks.frames.empty()) {
        marks.frames = {kOnlyHit};
    }
    return marks;
}

}  // namespace Quest
