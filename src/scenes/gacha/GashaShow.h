#pragma once

#include <functional>

#include "data/gacha/OfferedGasha.h"
#include "resources/HeldResources.h"
#include "scenes/gacha/GashaPull.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/widgets/RZTouchStopLayer.h"

class NewCharacterLayer;
class ResourceUpdateLayer;

// Shows what a draw has brought: the pull, the shot, what falls from the sky, and then each
// character. A film that can't be played counts as ended. The show works with any Drawn, and
// removes itself at its end.
class GashaShow : public RZTouchStopLayer {
public:
    struct Options {
        std::shared_ptr<const Drawn> drawn;
        GashaType type = GashaType::Rare;
        int64_t pointPrice = 0;  // of one draw for friend points
        HeldResources& resources;
        // Opens the details of a new character; calls "then" when the player has seen enough.
        std::function<void(const CharacterDataDetail& character, std::function<void()> then)>
            showDetail;
        std::function<void()> finished;
    };
    static GashaShow* create(const Options& options);
    bool init(const Options& options);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;

private:
    const Drawn::One& at(size_t index) const { return m_drawn->characters[index]; }
    bool isOfTen() const { return m_splendour == GashaSplendour::TenRare; }
    // How many were asked for; what follows them in the list came as a gift.
    size_t countAsked() const;

    void load();
    void loaded();
    void fall();
    void breakWall(size_t index);
    void dropPosters(size_t first, bool areGifts);
    void playCutIn(RZSSPlayer* poster, size_t index, const LTSSPlayer::Callback& ended);
    void waitForPictures();
    void present();
    void presentOne(size_t index);
    void presented(size_t index);
    void putPictureOn(size_t index, std::function<void()> closed);
    void takePictureOff();
    void finish();
    void finishLater(float) { finish(); }

    std::shared_ptr<const Drawn> m_drawn;
    GashaType m_type = GashaType::Rare;
    int64_t m_pointPrice = 0;
    HeldResources* m_resources = nullptr;
    std::function<void(const CharacterDataDetail&, std::function<void()>)> m_showDetail;
    std::function<void()> m_finished;
    GashaSplendour m_splendour = GashaSplendour::Plain;
    bool m_isLoaded = false;
    bool m_isWaiting = false;  // for the pictures
    // Children.
    engine::Node* m_stage = nullptr;  // what is shown now
    ResourceUpdateLayer* m_download = nullptr;
    engine::Node* m_ground = nullptr;        // behind many pictures
    NewCharacterLayer* m_picture = nullptr;  // that is presented now
};
