#pragma once

// Music, surf and the calls of the gulls on a world map.
class SeaSound {
public:
    explicit SeaSound(int mapId) : m_mapId(mapId) {}
    ~SeaSound() { silence(); }
    SeaSound(const SeaSound&) = delete;
    SeaSound& operator=(const SeaSound&) = delete;

    void play() const;
    // Quieter behind an open menu.
    void update(int steps, bool isQuiet);
    void silence();

private:
    int m_mapId;
    bool m_isHeard = false;
    int m_surf = -1;
    int m_call = -1;
    int m_untilCall = 0;
};
