/*
 * Turns the commands of a compiled story into calls on the parts of StoryPlay, such as its stage,
 * messages and animations. StoryPlay::step() picks a row by the command's code and hands it the
 * play with the operands, split into numbers and texts. Rows that start something lasting mostly
 * pass on what p.hold() answers, and the next command runs once the last copy is gone. The seconds
 * given to p.hold() count only inside a block, where the longest of them becomes the wait at its
 * end.
 */
#include "scenes/story/StoryCommands.h"

#include <span>

#include "scenes/story/StoryPlay.h"
#include "sound/SoundManager.h"

namespace {

using Numbers = std::span<const int16_t>;
using Texts = std::span<const std::string>;

constexpr float USUAL_SECONDS = 0.7f;

// Stories count 30 frames to a second, so 15 frames are 0.5 s. 0 stays 0, as in FADEOUT or
// SLIDEIN.
float seconds(int frames) {
    return frames / 30.0f;
}

// A count below 1 asks for the usual time: 0 gives 0.7 s, while 1 gives about 0.03 s.
float secondsOrUsual(int frames) {
    return frames < 1 ? USUAL_SECONDS : seconds(frames);
}

float share(int percent) {
    return percent / 100.0f;
}

// Reads two numbers from the pointer on, so the row needs an operand after the one passed: PLACE
// gives &n[1] and uses n[1] and n[2].
engine::Point point(const int16_t* numbers) {
    return {static_cast<float>(numbers[0]), static_cast<float>(numbers[1])};
}

// Reads three numbers. The casts keep the low eight bits instead of limiting, so 300 would give 44
// and -1 would give 255.
engine::Color3 color(const int16_t* numbers) {
    return {static_cast<uint8_t>(numbers[0]), static_cast<uint8_t>(numbers[1]),
            static_cast<uint8_t>(numbers[2])};
}

// Seconds until its end; the places of the operands are the same for all commands that play one.
float play(StoryPlay& p, Numbers n, Texts t, int mode, const StoryHold& hold) {
    // Scale and flip are counted from the back, because SSPLAY has a mode at n[3] that SSPLAYTAP
    // lacks: with seven numbers they start at n[4], with six at n[3].
    const int16_t* const scale = &n[n.size() - 3];
    // Mode 0 plays without end, a negative one keeps the last frame, a positive one does neither.
    return p.animations.play(n[2], t[0],
                             {.position = point(&n[0]),
                              .scaleXPercent = scale[0],
                              .scaleYPercent = scale[1],
                              .isFlipped = scale[2] != 0,
                              .isEndless = mode == 0,
                              .isKept = mode < 0},
                             hold);
}

// An endless animation has no end at which to let go, so mode 0 gets no hold and adds 0 to a
// block.
void playToEnd(StoryPlay& p, Numbers n, Texts t) {
    const int mode = n[3];
    const float seconds = play(p, n, t, mode, mode ? p.hold() : nullptr);
    // The length is known only after play() has answered, hence a second call, just for the
    // block's time; the hold it returns is dropped at once.
    p.hold(mode ? seconds : 0);
}

// The animation itself gets no hold, as the story waits for the tap instead. Where hold() answers
// nothing, no tap is asked for.
void playToTap(StoryPlay& p, Numbers n, Texts t) {
    const float seconds = play(p, n, t, 1, nullptr);
    if (p.hold(seconds)) {
        p.waitForTap();
    }
}

// The first pass only lets reachEpilogue() note where this command stands. After a skip, step()
// goes back there, and the second pass empties the stage before it plays the animation. When that
// wait is over, step() finds no epilogue left and ends the story.
void runEpilogue(StoryPlay& p, Numbers n, Texts t) {
    if (p.reachEpilogue()) {
        p.stage.clear();
        p.animations.stop(-1);
        p.movie.stop();
        p.messages.clear(StoryStage::CODE_ALL);
        playToTap(p, n, t);
    }
}

// Its operands are the last ones.
void playMovie(StoryPlay& p, Numbers n, const std::string& file) {
    // These are all four numbers of MOVIEPLAY but n[1] to n[4] of SPLITMOVIEPLAY's five, so both
    // find scale, width and height in the same places.
    const int16_t* const last = &n[n.size() - 4];
    p.movie.play(file, {static_cast<float>(last[1]), static_cast<float>(last[2])}, share(last[0]),
                 p.holdInBlock());
}

void swapLayers(StoryPlay& p, int one, int other) {
    p.messages.swapLayers(StoryStage::slotOf(one), StoryStage::slotOf(other));
}

// The text is the last one because MESSAGEVOICE has its voice in t[0] and the text in t[1].
// Without a room the alignments n[2] and n[3] have no effect.
void sayIn(StoryPlay& p, Numbers n, Texts t, std::optional<engine::Rect> room) {
    p.say(n[0], {.text = t.back(), .room = room, .horizontal = n[2], .vertical = n[3]});
}

}  // namespace

// The index is the command's code, so rows must keep their order: DISP is 1, SSPLAY 33,
// SPLITMOVIEPLAY 69. Numbers and texts are indexed apart: in "swwww" the first number is n[0]
// although a text stands before it. The operands must cover whatever the lambda reads, since a
// span doesn't check its index.
const std::array<StoryCommandForm, 70> STORY_COMMANDS = {{
    {"END", "", [](auto& p, auto n, auto t) {}},
    {"DISP", "wswww",
     [](auto& p, auto n, auto t) {
         const float time = seconds(n[3]);
         p.stage.setPicture(n[0], t[0], {n[1], n[2] != 0, time}, p.hold(time));
     }},
    {"MESSAGE", "ws", [](auto& p, auto n, auto t) { p.say(n[0], {.text = t[0]}); }},
    {"CLEARMESSAGE", "w", [](auto& p, auto n, auto t) { p.messages.clear(n[0]); }},
    {"SHAKE", "wwwww",
     [](auto& p, auto n, auto t) {
         // The block's time is 0.3 s for n[1] times n[3]: 2 and 5 make 3 s.
         p.stage.shake(n[0], {n[1], n[2], n[3], n[4]}, p.hold(0.3f * n[1] * n[3]));
     }},
    {"STOPSHAKE", "w", [](auto& p, auto n, auto t) { p.stage.stopShake(n[0]); }},
    {"FADEIN", "w",
     [](auto& p, auto n, auto t) { p.stage.fadeIn(n[0], USUAL_SECONDS, p.hold(USUAL_SECONDS)); }},
    {"FADEOUT", "ww",
     [](auto& p, auto n, auto t) { p.stage.fadeOut(n[0], seconds(n[1]), p.hold(seconds(n[1]))); }},
    {"SCALE", "wwwwww",
     [](auto& p, auto n, auto t) {
         const float time = secondsOrUsual(n[5]);
         p.stage.scale(StoryStage::slotOf(n[0]), share(n[1]), share(n[2]), time, p.hold(time));
     }},
    {"LEAVE", "ww",
     [](auto& p, auto n, auto t) {
         p.stage.slideOut(n[0], n[1], USUAL_SECONDS, p.hold(USUAL_SECONDS));
     }},
    {"COLOROUT", "wwww",
     [](auto& p, auto n, auto t) {
         p.stage.colorOut(color(&n[0]), seconds(n[3]), p.hold(seconds(n[3])));
     }},
    {"COLORIN", "wwww",
     [](auto& p, auto n, auto t) {
         p.stage.colorIn(color(&n[0]), seconds(n[3]), p.hold(seconds(n[3])));
     }},
    {"TALK", "w", [](auto& p, auto n, auto t) { p.stage.highlight(n[0]); }},
    {"SE", "s", [](auto& p, auto n, auto t) { SoundManager::playSE(t[0]); }},
    {"BGM", "s", [](auto& p, auto n, auto t) { p.sound.playMusic(t[0]); }},
    {"WAIT", "w", [](auto& p, auto n, auto t) { p.waitSeconds(seconds(n[0])); }},
    {"BEGIN", "", [](auto& p, auto n, auto t) { p.beginBlock(); }},
    {"TOGETHER", "", [](auto& p, auto n, auto t) { p.endBlock(); }},
    {"NAME", "s", [](auto& p, auto n, auto t) {}},
    {"JUMP", "wwww",
     [](auto& p, auto n, auto t) {
         const float time = secondsOrUsual(n[3]);
         // The block gets another time than jump() does: 30 frames and n[1] = 2 pass 1 s to jump()
         // and 0.6 s to the block.
         p.stage.jump(n[0], n[1], n[2], time, p.hold(time * 0.3f * n[1]));
     }},
    {"STOPJUMP", "w", [](auto& p, auto n, auto t) { p.stage.stopPictures(n[0]); }},
    {"OFF", "w", [](auto& p, auto n, auto t) { p.stage.removePicture(n[0]); }},
    {"ON", "ws", [](auto& p, auto n, auto t) { p.stage.setPicture(n[0], t[0], {}, p.hold(0)); }},
    {"SLIDEIN", "www",
     [](auto& p, auto n, auto t) {
         p.stage.slideIn(n[0], n[1], seconds(n[2]), p.hold(seconds(n[2])));
     }},
    {"SLIDEOUT", "www",
     [](auto& p, auto n, auto t) {
         p.stage.slideOut(n[0], n[1], seconds(n[2]), p.hold(seconds(n[2])));
     }},
    {"FRONT", "w",
     [](auto& p, auto n, auto t) { p.stage.bringToFront(StoryStage::firstSlotOf(n[0])); }},
    {"PLACE", "www",
     [](auto& p, auto n, auto t) {
         p.stage.setPlace(StoryStage::firstSlotOf(n[0]), point(&n[1]));
     }},
    {"PLACEHOME", "w",
     [](auto& p, auto n, auto t) { p.stage.setPlace(StoryStage::firstSlotOf(n[0]), {}); }},
    {"PUT", "w", [](auto& p, auto n, auto t) { p.stage.takePlace(StoryStage::firstSlotOf(n[0])); }},
    {"TINT", "wwwww",
     [](auto& p, auto n, auto t) {
         p.stage.tint(n[0], seconds(n[4]), color(&n[1]), p.hold(seconds(n[4])));
     }},
    {"MOVE", "wwwww",
     [](auto& p, auto n, auto t) {
         const float time = secondsOrUsual(n[3]);
         p.stage.move(StoryStage::firstSlotOf(n[0]), point(&n[1]), n[4] != 0, time, p.hold(time));
     }},
    {"FONT", "wwwww",
     [](auto& p, auto n, auto t) {
         p.messages.setFont(p.layerOf(n[0]), n[1] / 10.0f, color(&n[2]));
     }},
    {"FONTHOME", "", [](auto& p, auto n, auto t) { p.messages.resetFonts(); }},
    {"SSPLAY", "swwwwwww", [](auto& p, auto n, auto t) { playToEnd(p, n, t); }},
    {"TITLE", "s", [](auto& p, auto n, auto t) { p.stage.setTitle(t[0]); }},
    {"SSSTOP", "w", [](auto& p, auto n, auto t) { p.animations.stop(n[0]); }},
    {"SHOWTITLE", "w", [](auto& p, auto n, auto t) { p.stage.setTitleVisible(n[0] != 0); }},
    {"LINK", "ww",
     [](auto& p, auto n, auto t) { p.messages.link(StoryStage::slotOf(n[0]), n[1]); }},
    {"MESSAGEPLACE", "wwwww",
     [](auto& p, auto n, auto t) { p.messages.place(p.layerOf(n[0]), point(&n[1])); }},
    {"SSPLAYTAP", "swwwwww", [](auto& p, auto n, auto t) { playToTap(p, n, t); }},
    {"ANCHOR", "www",
     [](auto& p, auto n, auto t) { p.stage.setAnchor(n[0], {share(n[1]), share(n[2])}); }},
    {"BRIGHT", "w", [](auto& p, auto n, auto t) { p.stage.setAlwaysBright(n[0] != 0); }},
    {"SSSKIP", "swwwwww", [](auto& p, auto n, auto t) { runEpilogue(p, n, t); }},
    {"SKIPBUTTON", "w", [](auto& p, auto n, auto t) { p.showSkipButton(n[0]); }},
    {"MESSAGEAUTO", "wws",
     [](auto& p, auto n, auto t) { p.say(n[0], {.text = t[0], .framesToRead = n[1]}); }},
    {"SPEED", "w", [](auto& p, auto n, auto t) { p.messages.setSpeed(n[0]); }},
    {"SSDEPTH", "w", [](auto& p, auto n, auto t) { p.animations.setDepthMode(n[0]); }},
    {"MESSAGEGOON", "ws",
     [](auto& p, auto n, auto t) { p.say(n[0], {.text = t[0], .isPassing = true}); }},
    {"SSCNG", "ss", [](auto& p, auto n, auto t) { p.animations.addChange(t[0], t[1]); }},
    {"SSCNGEND", "", [](auto& p, auto n, auto t) { p.animations.clearChanges(); }},
    {"FADE", "www",
     [](auto& p, auto n, auto t) {
         p.stage.fade(n[0], seconds(n[2]), n[1], p.hold(seconds(n[2])));
     }},
    {"STOPBGM", "", [](auto& p, auto n, auto t) { p.sound.playMusic(""); }},
    {"SSPLAY2", "swwwwwww", [](auto& p, auto n, auto t) { play(p, n, t, n[3], nullptr); }},
    {"SSPAUSE", "w", [](auto& p, auto n, auto t) { p.animations.pause(n[0]); }},
    {"SSREPLAY", "w", [](auto& p, auto n, auto t) { p.animations.replay(n[0]); }},
    {"SSCOLOR", "wwww", [](auto& p, auto n, auto t) { p.animations.setColor(n[0], color(&n[1])); }},
    {"SSMOVE", "wwww",
     [](auto& p, auto n, auto t) {
         const float time = secondsOrUsual(n[3]);
         p.animations.move(n[0], point(&n[1]), time, p.hold(time));
     }},
    {"KEEPBGM", "w", [](auto& p, auto n, auto t) { p.sound.setMusicKept(n[0] != 0); }},
    {"FADEBGM", "w", [](auto& p, auto n, auto t) { p.sound.fadeMusic(n[0]); }},
    {"SWAP", "ww", [](auto& p, auto n, auto t) { swapLayers(p, n[0], n[1]); }},
    {"SSWAIT", "w", [](auto& p, auto n, auto t) { p.animations.await(n[0], p.holdInBlock()); }},
    {"TALKJUMP", "w",
     [](auto& p, auto n, auto t) {
         p.stage.highlight(n[0]);
         // 1 and 8 stand where JUMP passes n[1] and n[2]; the block gets the time unscaled.
         p.stage.jump(n[0], 1, 8, 0.33f, p.hold(0.33f));
     }},
    {"MESSAGEAT", "wwws",
     [](auto& p, auto n, auto t) {
         p.messages.place(p.layerOf(n[0]), point(&n[1]));
         // Ten updates pass before the first letter, whatever SPEED has set; the letters after it
         // follow that speed.
         p.say(n[0], {.text = t[0], .framesToFirstLetter = 10});
     }},
    {"SWAPDIM", "www",
     [](auto& p, auto n, auto t) {
         swapLayers(p, n[0], n[1]);
         // The swap takes speakers' codes, but n[2] is the slot of an animation.
         p.animations.setColor(n[2], {130, 130, 130});
     }},
    {"SINPRESET", "wsww",
     [](auto& p, auto n, auto t) {
         const float time = 1 / 3.0f;
         // Picture and slide share one hold, so the story goes on when the later of the two has
         // let go.
         const StoryHold hold = p.hold(time);
         p.stage.setPicture(n[0], t[0], {n[1], false, time}, hold);
         p.stage.slideIn(n[0], n[2], time, hold);
     }},
    {"MESSAGESS", "wwwws",
     [](auto& p, auto n, auto t) { sayIn(p, n, t, p.animations.messageRect(n[1])); }},
    {"MESSAGEBALLOON", "wwwws",
     [](auto& p, auto n, auto t) { sayIn(p, n, t, p.stage.balloonRect(n[1])); }},
    {"MESSAGEVOICE", "wwwwss",
     [](auto& p, auto n, auto t) {
         // StoryPlay::tap() fades this voice, whether the text is complete by then or not.
         p.sound.playVoice(t[0]);
         sayIn(p, n, t, p.animations.messageRect(n[1]));
     }},
    {"MOVIEPLAY", "swwww", [](auto& p, auto n, auto t) { playMovie(p, n, t[0]); }},
    {"SPLITMOVIEPLAY", "swswwww", [](auto& p, auto n, auto t) { playMovie(p, n, t[1]); }},
}};
