/*
 * Tests the story script at two levels: StoryScript, which splits a compiled file into commands,
 * and ScriptLayer, which plays them with pictures, animations, films and messages. Stories are
 * written as text and compiled, or put together byte by byte where damaged or senseless input is
 * wanted. The Story fixture holds the files and a stage; play starts a new layer in place of the
 * last one, and the stage's frames then move time on. Most expectations are about how long a story
 * lasts and what a touch does to it.
 */
#include <gmock/gmock.h>

#include <random>

#include "framework/core/ByteOrder.h"
#include "phone/Screen.h"
#include "sample/resources/StoryCompiler.h"
#include "scenes/story/ScriptLayer.h"
#include "scenes/story/StoryCommands.h"
#include "scenes/story/StoryScript.h"
#include "tests/kit/AnimationFile.h"
#include "tests/kit/Stage.h"

using engine::Ref;

namespace {

TEST(StoryScript, ReadsCommandsUpToWhatIsDamaged) {
    // The comma and the line break must survive within the text, and END yields no command, so the
    // third call to next returns nothing.
    const std::string whole =
        compileStory("MESSAGE,3,Land, ahead!\\nHo!\nWAIT,-2 // a moment\nEND");
    StoryScript script(whole);
    const auto message = script.next();
    ASSERT_TRUE(message);
    EXPECT_EQ(message->code, 2);
    EXPECT_THAT(message->numbers, testing::ElementsAre(3));
    EXPECT_THAT(message->texts, testing::ElementsAre("Land, ahead!\nHo!"));
    EXPECT_THAT(script.next()->numbers, testing::ElementsAre(-2));
    EXPECT_FALSE(script.next());

    // Counts the commands up to the first that can't be read, which is where next stops.
    const auto count = [](std::string file) {
        StoryScript each(std::move(file));
        int commands = 0;
        while (each.next()) {
            ++commands;
        }
        return commands;
    };
    // A file starts with the length of its commands in two bytes, low byte first. This swaps that
    // length and leaves the commands as they are.
    const auto withLength = [&](uint16_t length) {
        std::string file;
        appendLittleEndian(file, length);
        return file + whole.substr(2);
    };
    // A length of zero or 0x8000 yields nothing, while 0x7fff is accepted and reading stops where
    // the data do. The message fills 22 bytes behind the file's length: two each for code, number
    // and text length, then 16 of text. Cut to 10 bytes, the file has just two letters of it.
    const struct {
        std::string file;
        int commands;
    } cases[] = {
        {"", 0},
        {"\1", 0},
        {withLength(0), 0},
        {withLength(0x8000), 0},
        {withLength(0x7fff), 2},                   // more than there is
        {withLength(whole.size() - 6), 1},         // within the second one
        {whole.substr(0, 10), 0},                  // within a text
        {compileStory("WAIT,1") + "\2\0\0\0", 1},  // behind the commands
        {std::string("\2\0\x63\0", 4), 0},         // no such command
    };
    for (const auto& each : cases) {
        EXPECT_EQ(count(each.file), each.commands) << testing::PrintToString(each.file);
    }
}

class Story : public testing::Test {
protected:
    Story() {
        for (const char* name :
             {"sea.png", "hero.png", "rival.png", "scenario_comment_crell.png"}) {
            putPicture(m_storage, name, 150, 130, {200, 90, 40});
        }
        putPicture(m_storage, "scenario_nextbtn.png", 20, 20, {255, 255, 255});
        putPicture(m_storage, "scenario_button_skip.png", 65, 30, {255, 255, 255});
        // At 60 frames a second the pause at frame 20 comes after 0.33 seconds and the mark at 40
        // after 0.67. The times expected of the animations below follow from such marks, or from
        // the whole length: 30 / 60 = 0.5 for storm.ssd.
        m_storage.put("assets/wave.ssd",
                      makeAnimation("rate 60\nframes 60\nmark 20 pause\nmark 40 ctrl"));
        m_storage.put("assets/ebb.ssd", makeAnimation("rate 60\nframes 30\nmark 29 pause"));
        m_storage.put("assets/storm.ssd", makeAnimation("rate 60\nframes 30"));
        m_storage.put("assets/battle.usm", R"({"rate": 10, "pictures": ["sea.png", "hero.png"]})");
    }

    ScriptLayer* play(const std::string& text) { return playFile(compileStory(text)); }
    // Takes raw bytes, so that damaged files can be played as well. The last layer leaves the
    // scene first, and m_layer holds on to the new one, so it can still be asked after its story
    // has ended.
    ScriptLayer* playFile(std::string file) {
        m_stage.scene()->removeAllChildren();
        m_layer = ScriptLayer::create();
        m_stage.scene()->addChild(m_layer);
        m_layer->start(std::move(file));
        return m_layer;
    }
    // Whether the story ends in so many seconds, and not before.
    testing::AssertionResult endsAfter(float seconds) {
        // Three frames are 0.05 seconds. The result may be off by less than 0.15 either way, and
        // the loop gives up a second after the expected end, so a story that hangs fails instead
        // of blocking the run.
        float passed = 0;
        for (; !m_layer->checkEnd() && passed < seconds + 1; passed += 0.05f) {
            m_stage.frames(3);
        }
        return std::abs(passed - seconds) < 0.15f ? testing::AssertionSuccess()
                                                  : testing::AssertionFailure() << passed;
    }

    // On this stage; a phone would take its surface.
    bool comesToShow(const std::string& text) {
        // Ten seconds at 60 frames each. A text that is already there is found without a frame
        // passing.
        constexpr int kFrames = 600;
        for (int i = 0; i < kFrames && !isShown(text); ++i) {
            m_stage.frames();
        }
        return isShown(text);
    }

    DeviceStorage m_storage;
    Stage m_stage;
    Ref<ScriptLayer> m_layer;
};

// Put before a story so that MESSAGE,3 has a speaker. A message for a place without one holds
// nothing up, as a case below shows.
constexpr const char* CAST =
    "DISP,1,sea.png,100,0,0\nDISP,3,hero.png,100,0,0\nDISP,4,rival.png,100,1,0\n"
    "LINK,3,1\nLINK,10,0\n";

TEST_F(Story, WaitsAsLongAsItsCommandsTake) {
    // Times in commands count 30 to the second: WAIT,30 lasts 1 and SLIDEIN with 30 followed by
    // WAIT,15 lasts 45 / 30 = 1.5. Between BEGIN and TOGETHER the longest command decides, so 30
    // beside 45 also gives 1.5 and not 2.5.
    const struct {
        const char* text;
        float seconds;  // after the opening
    } cases[] = {
        {"END", 0},
        {"WAIT,30", 1},
        {"SLIDEIN,3,1,30\nWAIT,15", 1.5f},
        {"SLIDEIN,128,1,30", 1},  // all go on together
        {"SINPRESET,3,hero.png,100,1\nWAIT,15", 0.83f},
        {"COLOROUT,0,0,0,15\nCOLORIN,0,0,0,15", 1},
        {"FADEOUT,128,60", 2},
        {"SHAKE,3,3,10,5,0", 0.6f},
        {"SSPLAY,storm.ssd,160,240,0,1,100,100,0", 0.5f},
        {"SSPLAY,storm.ssd,160,240,0,0,100,100,0", 0},  // without end
        {"SSPLAY2,wave.ssd,160,240,0,1,100,100,0\nSSWAIT,0\nSSREPLAY,0\nSSWAIT,0", 0.67f},
        // A mark that stops it ends the waiting for its end, too, and may be in the last frame.
        {"SSPLAY,wave.ssd,160,240,0,1,100,100,0", 0.33f},
        {"SSPLAY2,ebb.ssd,160,240,0,1,100,100,0\nSSWAIT,0", 0.48f},
        // What stands still already is waited for no more.
        {"SSPLAY2,wave.ssd,160,240,0,1,100,100,0\nWAIT,30\nSSWAIT,0", 1},
        {"SSPLAY2,storm.ssd,160,240,0,1,100,100,0\nSSPAUSE,0\nSSWAIT,0", 0},
        {"BEGIN\nFADEOUT,128,30\nWAIT,45\nTOGETHER", 1.5f},
        {"BEGIN\nTOGETHER", 0},
        {"MOVIEPLAY,battle.usm,100,640,960,1", 0.2f},
        {"SPLITMOVIEPLAY,battle.usm,2,battle.usm,100,0,0,1\nMOVIEPLAY,gone.usm,100,0,0,1", 0.2f},
        // What isn't there holds nothing up.
        {"FADEIN,3\nFADEIN,10\nJUMP,3,2,8,30\nSCALE,5,50,50,0,0,30", 0},
        {"DISP,3,nothing.png,100,0,30\nSSPLAY,nothing.ssd,0,0,0,1,100,100,0", 0},
        {"SHAKE,3,0,10,5,1\nSSWAIT,3\nSSWAIT,99\nMESSAGE,5,Nobody speaks", 0},
        {"SSPLAY,storm.ssd,0,0,-4,1,100,100,0\nLINK,3,77\nLINK,3,-5\nSSMOVE,12,1,1,30", 0},
    };
    for (const auto& each : cases) {
        play(each.text);
        // The opening takes 0.7 seconds before the first command counts.
        EXPECT_TRUE(endsAfter(0.7f + each.seconds)) << each.text;
        // A story that has ended must have cleared away its pictures and films.
        EXPECT_EQ(m_layer->getChildrenCount(), 0);
    }
}

TEST_F(Story, TapsShowTheWholePageAndThenTurnIt) {
    play(std::string(CAST) + "MESSAGE,3,Land ahead!\\nAll hands on deck!\nMESSAGE,3,Aye!\nWAIT,30");
    m_stage.seconds(1);
    EXPECT_FALSE(isShown("All hands on deck!"));
    // The first tap completes a page that is still being written; the next one turns it.
    m_stage.tap(160, 100);
    m_stage.frames(2);
    EXPECT_TRUE(comesToShow("Land ahead!"));
    EXPECT_TRUE(comesToShow("All hands on deck!"));
    m_stage.tap(160, 100);
    m_stage.seconds(0.5f);
    EXPECT_TRUE(comesToShow("Aye!"));
    m_stage.tap(160, 100);
    // Only WAIT,30 is left, which is one second. The opening is long over and isn't added here.
    EXPECT_TRUE(endsAfter(1));
}

TEST_F(Story, AFingerThatStaysDownTurnsAllPages) {
    play(std::string(CAST) + "MESSAGE,3,One\nMESSAGE,3,Two\nMESSAGE,3,Three");
    m_stage.touchBegan(160, 100);
    // The opening takes 0.7 of these seconds, so the three pages go by in about half a second.
    EXPECT_TRUE(endsAfter(1.2f));
    // A finger that the phone took away turns none.
    play(std::string(CAST) + "MESSAGE,3,One\nMESSAGE,3,Two");
    m_stage.touchBegan(160, 100);
    // If the cancelled touch still counted as held, the pages would turn as above and "One" would
    // be gone after three seconds.
    m_stage.touchCancelled(160, 100);
    m_stage.seconds(3);
    EXPECT_TRUE(comesToShow("One"));
}

TEST_F(Story, MessagesGoOnByThemselves) {
    // Ten letters and a pause of 30 make 40 frames, here at 60 to the second, before the WAIT of
    // one second. MESSAGEGOON below holds nothing up, so that just 0.7 + 1 remain.
    play(std::string(CAST) + "MESSAGEAUTO,3,30,1234567890\nWAIT,30");
    EXPECT_TRUE(endsAfter(0.7f + 40 / 60.0f + 1));
    play(std::string(CAST) + "MESSAGEGOON,3,1234567890\nWAIT,30");
    EXPECT_TRUE(endsAfter(1.7f));
}

// Mixes films, animations, messages and movements, so that a skip at different moments meets
// different things under way.
constexpr const char* WHOLE_STORY =
    "SKIPBUTTON,1\nBGM,bgm.ogg\nSINPRESET,3,hero.png,100,1\nSINPRESET,4,rival.png,100,2\n"
    "MOVIEPLAY,battle.usm,100,0,0,1\nBEGIN\nTINT,128,90,90,90,20\nSHAKE,128,2,5,5,"
    "0\nTOGETHER\nTALK,3\nMESSAGE,3,Land ahead!\n"
    "DISP,6,scenario_comment_crell.png,100,0,10\nLINK,6,2\nMESSAGEBALLOON,6,6,2,2,Hm\n"
    "SSPLAY,wave.ssd,160,240,1,1,100,100,0\nMESSAGEVOICE,3,1,2,2,voice.ogg,Aye\nCOLOROUT,0,0,0,20\n"
    "MOVE,3,40,0,30,0\nSLIDEOUT,4,2,20\nSSPLAYTAP,storm.ssd,160,240,2,100,100,0\n";

TEST_F(Story, EndsWhereverItIsSkippedOrLeft) {
    const std::string epilogue = "SSSKIP,storm.ssd,160,240,3,100,100,0\n";
    // Tries twenty moments, every other one with an epilogue. The value isn't a count of frames:
    // 80 means eight rounds of eight frames and a tap.
    for (int frame = 80; frame < 280; frame += 10) {
        const bool hasEpilogue = frame % 20 == 0;
        const std::string file =
            compileStory(CAST + (hasEpilogue ? epilogue : std::string()) + WHOLE_STORY);
        playFile(file);
        for (int i = 0; i < frame; i += 10) {
            m_stage.frames(8);
            m_stage.tap(160, 100);
        }
        // A call takes the game away, with a finger on it.
        m_stage.touchBegan(160, 100);
        m_stage.frames(2);
        // Cancelled before the skip, so that a finger still taken for held can't be what ends the
        // story.
        m_stage.touchCancelled(160, 100);
        m_stage.tap(310, 470);  // skips
        m_stage.frames(3);
        // SSSKIP names an animation that is played when the story is skipped. The story then isn't
        // over until one more tap, whereas without it the skip ends it at once.
        if (hasEpilogue) {
            EXPECT_FALSE(m_layer->checkEnd());
            m_stage.tap(160, 100);
            m_stage.frames(3);
        }
        EXPECT_TRUE(m_layer->checkEnd()) << frame;
        EXPECT_EQ(m_layer->getChildrenCount(), 0);
    }
    // A finger rests on it as its screen goes.
    playFile(compileStory(std::string(CAST) + WHOLE_STORY));
    m_stage.seconds(2);
    m_stage.touchBegan(160, 100);
    // The layer leaves the scene between the beginning and the end of a touch. There is nothing to
    // compare here: the test is that the late touch and the next frames do no harm.
    m_stage.scene()->removeAllChildren();
    m_stage.touchEnded(160, 100);
    m_stage.frames(2);
}

// Whatever a damaged script asks for.
TEST_F(Story, BearsAllOperands) {
    // The fixed seed gives the same scripts in each run, so a failure can be repeated.
    std::mt19937 random(7);
    const char* const texts[] = {"", "sea.png", "wave.ssd", "\xff\n\n\n\n\n\n\n", "../../x"};
    const int numbers[] = {0, 1, 2, 3, 10, 17, 128, -1, 100, 32767, -32768};
    for (int round = 0; round < 25; ++round) {
        std::string commands;
        for (int i = 0; i < 40; ++i) {
            // Picks from 1 up to the last entry of the table and leaves out entry 0. With four
            // entries it would give 1 to 3.
            const size_t code = 1 + random() % (STORY_COMMANDS.size() - 1);
            appendLittleEndian(commands, static_cast<uint16_t>(code));
            for (const char kind : STORY_COMMANDS[code].operands) {
                // Follows the file's layout: a text is its length in two bytes and then its
                // letters, and other operands take two bytes, in which -1 becomes 0xffff.
                if (kind == 's') {
                    const std::string text = texts[random() % std::size(texts)];
                    appendLittleEndian(commands, static_cast<uint16_t>(text.size()));
                    commands += text;
                } else {
                    appendLittleEndian(
                        commands, static_cast<uint16_t>(numbers[random() % std::size(numbers)]));
                }
            }
        }
        std::string file;
        appendLittleEndian(file, static_cast<uint16_t>(commands.size()));
        playFile(file + commands);
        // The taps turn pages, so that commands behind a message get their turn. Nothing is
        // expected of the picture; the player just has to live through it.
        for (int i = 0; i < 12; ++i) {
            m_stage.frames(4);
            m_stage.tap(160, 100);
        }
    }
}

}  // namespace
