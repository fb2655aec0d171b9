#pragma once

#include "data/arena/ArenaSeason.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/models/StoredValue.h"
#include "db/models/user/TutorialModel.h"
#include "engine/Director.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"
#include "tests/kit/SampleResources.h"
#include "tests/kit/Screens.h"
#include "tests/kit/Stage.h"
#include "tests/kit/Tidiness.h"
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
        TutorialProgress::set(TutorialProgress::kAllDone);
        TutorialModel lessons = TutorialModel::getRow();
        lessons.isShipTutorialEnd = lessons.isShipRecommendEnd = true;
        lessons.isCooperationTutorialEnd = true;
        lessons.update();
        // Somebody who has been on the special island.
        writeStore(Store::Main, {{"area_map_tab_tutorial_finished_flg", "finished"}}, Write::Now);
        saveUser();
        // Lists of characters would ask for it first.
        ArenaSeason::getInstance().set(0, false);
    }
    ~FrameTest() override { engine::Director::instance().reset(); }

    // The members given, as {{"level", 3}}, take the place of the usual ones.
    static void saveUser(const std::map<std::string, int64_t>& members = {}) {
        std::map<std::string, int64_t> all = members;
        all.insert({{"id", 1},
                    {"level", 42},
                    {"exp", 60},
                    {"max_exp", 99},
                    {"max_stamina", 50},
                    {"stamina", 20},
                    {"stamina_recovery_second", 180},
                    {"stamina_recovered_at_sec", Clock::wallSeconds()},
                    {"current_money", 123456},
                    {"dpoint", 5}});
        std::string json =
            "{'code': '123456789', 'nickname': '疾風のテスト', 'achievement': '',"
            "'current_bounty': '0'";
        for (const auto& [name, value] : all) {
            json += ", '" + name + "': " + std::to_string(value);
        }
        UserDataManager::getInstance().saveUserJSON(Json(json + "}"));
    }

    template <class Scene>
    Scene* show(Scene* scene) {
        runScreen(scene);
        phone.run(0.6);
        return scene;
    }
    // Until it has all that it asks the server for, and stands.
    template <class Scene>
    Scene* open(Scene* scene) {
        show(scene);
        EXPECT_TRUE(phone.runUntil([scene] { return !scene->isBusy(); }, 20));
        phone.run(1);
        return scene;
    }
    // As somebody who doesn't know whether the first tap was felt: without time between them, or a
    // moment later.
    void tapTwice(const engine::Point& place, double between) {
        for (int i = 0; i < 2; ++i) {
            phone.touchBegan(0, place.x, place.y);
            phone.touchEnded(0, place.x, place.y);
            if (between > 0) {
                phone.run(between);
            }
        }
    }
    void look(const std::string& name) {
        EXPECT_TRUE(phone.savePicture(picturePath("frame-" + name)));
    }
    // And finds nothing at which a player would frown.
    void lookTidy(const std::string& name) {
        look(name);
        EXPECT_EQ(untidyTexts(engine::Director::instance().getRunningScene()),
                  std::vector<std::string>())
            << name;
    }

    const MasterDatabases masters;
    const DeliveredResources resources;
};
