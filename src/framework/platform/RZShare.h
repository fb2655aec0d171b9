#pragma once

// The phone's sheet for sharing a message and a link, with or without an image.
class RZShare {
public:
    static RZShare* getInstance();
    void openShareWindow(const char* message, const char* link);
    void openShareWindowWithImage(const char* message, const char* link, const char* imagePath);
};
