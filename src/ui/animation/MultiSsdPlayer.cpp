#include "ui/animation/MultiSsdPlayer.h"

#include <cmath>

#include "ui/animation/RZSSPlayer.h"

MultiSsdPlayer* MultiSsdPlayer::create(const std::vector<std::string>& files,
                                       const std::vector<engine::Point>& points) {
    return engine::make<MultiSsdPlayer>(files, points);
}

bool MultiSsdPlayer::init(const std::vector<std::string>& files,
                          const std::vector<engine::Point>& points) {
    for (size_t i = 0; i < files.size(); ++i) {
        RZSSPlayer* player = RZSSPlayer::create(files[i], 0);
        if (!player) {
            return false;
        }
        // It then shows the frame that it is told, and no marks.
        player->pause();
        player->setPosition(i < points.size() ? points[i] : engine::Point());
        addChild(player);
        m_players.push_back(player);
    }
    return true;
}

void MultiSsdPlayer::update(float) {
    m_position += m_step;
    for (RZSSPlayer* player : m_players) {
        const auto frames = static_cast<float>(player->getTotalFrame());
        player->setFrameNo(static_cast<int>(std::fmod(m_position, frames)));
    }
}
