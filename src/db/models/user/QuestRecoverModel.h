#pragma once

#include <cstdint>
#include <string>

// The battle that was interrupted. The texts are empty when there is none; when nobody knows,
// load() throws a litesql::Except.
class QuestRecoverModel {
public:
    static QuestRecoverModel load();
    // Also starts to count anew how often the record was read. False when the store can't be
    // written: then it is lost with the application.
    bool save(bool isSync) const;
    void incrementReadCount() const;
    // Of the record that is there.
    static void keepReport(const std::string& report);
    static void removeFromOldKVS();

    std::string data;
    std::string additionalData;
    std::string version;
    int readCount = 0;
    int64_t areaId = 0;  // where it is fought
    std::string report;  // for the server, once it is won
};
