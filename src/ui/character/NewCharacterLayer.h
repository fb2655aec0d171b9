#pragma once

#include <functional>
#include <string>

#include "engine/Layer.h"
#include "resources/HeldResources.h"
#include "ui/character/NewCharacterAnimations.h"

class RZManaSprite;
class RZSSPlayer;
namespace engine {
class Sprite;
}

// Shows a character that the player has just got: its picture, the grade, what it says, and its
// movie if it has one. Taps hurry it on. Its owner removes it at its end.
class NewCharacterLayer : public engine::Layer {
public:
    // Its z order over all else.
    static constexpr int DEPTH = std::numeric_limits<int>::max();

    static NewCharacterLayer* create(const NewCharacterShow& show, std::function<void()> finished);
    bool init(const NewCharacterShow& show, std::function<void()> finished);
    using Layer::init;

    // A character that the player knows already is shown in short.
    void enableSkipGetCharacterAnimation();
    // "3/10"
    void addNumberOfGotCharacter(int number, int total);
    void addGetGashaCoin(int type, int count);
    void stopVoice();

    void update(float dt) override;
    bool ccTouchBegan(engine::Touch*) override { return true; }
    void ccTouchEnded(engine::Touch*) override { hurry(); }
    void keyBackClicked() override;

private:
    RZSSPlayer* addPlayer(const std::string& file, int zOrder,
                          const std::vector<std::pair<std::string, std::string>>& changes = {});
    std::string findPicture(bool hasRoom);
    void addPicture();
    void addSpeech();
    void showSpeech();
    void playVoice();
    void addPencilDrawing();
    void placeAt(engine::Node* node, const char* part);
    void addMovie();
    void followMovie();
    void endMovie();
    void hurry();
    // Tells where things stand and when all is over; null without an animation.
    RZSSPlayer* leading() const { return m_under ? m_under : m_whole; }
    bool countDown(float dt);

    CharacterDataDetail m_character;
    NewCharacterAnimations m_files;
    CharacterAppearance m_appearance;
    std::function<void()> m_finished;
    std::string m_before;  // the picture from before a super evolution
    std::string m_picture;
    bool m_isLarge = false;
    bool m_hasCounter = false;
    // How long a picture is still seen that no animation moves.
    float m_secondsLeft = 2;
    std::string m_speech;
    std::string m_voice;
    int m_voiceId = -1;
    HeldResources m_pictures;
    HeldResources m_movieFiles;
    // Children; one of the two ways to show the picture.
    RZSSPlayer* m_whole = nullptr;
    RZSSPlayer* m_top = nullptr;
    RZSSPlayer* m_under = nullptr;
    RZSSPlayer* m_pencilDrawing = nullptr;
    RZSSPlayer* m_sign = nullptr;
    RZSSPlayer* m_speechBox = nullptr;
    RZSSPlayer* m_voicePlay = nullptr;
    engine::Sprite* m_still = nullptr;  // in the movie's place, once that has ended
    RZManaSprite* m_movie = nullptr;
};
