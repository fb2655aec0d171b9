#pragma once

#include "data/user/UserDataManager.h"
#include "engine/Director.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"
#include "tests/kit/SampleResources.h"
#include "tests/kit/Stage.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/scene/RZNormalScene.h"

// A screen of a player who is somebody, on the phone.
class FrameTest : public NewPlayer {
protected:
    class Screen : public RZNormalScene {
    public:
        explicit Screen(HEADER_TYPE type = HEADER_NORMAL) : m_type(type) {}
        void initAppearance() override {
            setDimBackground();
            setCommonMenu(m_type);
        }

    private:
        const HEADER_TYPE m_type;
    };

    FrameTest() {
        engine::Director::instance().reset();
        saveUser();
    }
    ~FrameTest() override { engine::Director::instance().reset(); }

    // Changes what is given of the player.
    static void saveUser(const std::string& members = "") {
        UserDataManager::getInstance().saveUserJSON(
            Json("{'id': 1, 'code': '123456789', 'nickname': '疾風のテスト', 'achievement': '',"
                 "'current_bounty': '0', 'level': 42, 'max_level': 99, 'min_exp': 0, 'exp': 60,"
                 "'max_exp': 99, 'max_stamina': 50, 'stamina': 20, 'stamina_recovery_second': 180,"
                 "'stamina_recovered_at_sec': 1700017200, 'current_money': 123456, 'dpoint': 5" +
                 members + "}"));
    }

    template <class Scene>
    Scene* show(Scene* scene) {
        engine::Director::instance().runScene(RZSceneBase::createLtSceneBaseScene(scene));
        phone.run(0.6);
        return scene;
    }
    void look(const std::string& name) {
        EXPECT_TRUE(phone.savePicture(picturePath("frame-" + name)));
    }

    const MasterDatabases masters;
    const DeliveredResources resources;
};
