#pragma once

#include <cstdint>
#include <string>

namespace lussetBase {

// Memory figures in the unit that was asked for.
struct MemoryInfo {
    int64_t usedSize = 0;
    int64_t nativeHeapSize = 0;
    int64_t nativeHeapAllocatedSize = 0;
    int64_t nativeHeapFreeSize = 0;
    int64_t dalvikHeapTotalSize = 0;
    int64_t dalvikHeapMaxSize = 0;
    int64_t dalvikHeapFreeSize = 0;
    int64_t dalvikHeapAllocatedSize = 0;
    int64_t dalvikPss = 0;
    int64_t nativePss = 0;
    int64_t otherPss = 0;
    int64_t totalPss = 0;
    bool lowMemory = false;
    int64_t threshold = 0;
    int64_t availMem = 0;
};

// What Java tells about the phone: its texts are asked for once, its state anew each time.
class LTAppPlatform {
public:
    enum SIZE_UNIT { SIZE_UNIT_BYTE, SIZE_UNIT_KB, SIZE_UNIT_MB, SIZE_UNIT_GB };
    enum DFI_TARGET : uint32_t {
        DFI_TARGET_INTERNAL = 0x80000000,
        DFI_TARGET_EXTERNAL = 0x40000000
    };

    static LTAppPlatform* instance();

    int64_t getUsedMemorySize(SIZE_UNIT unit) const;
    bool getMemoryInfo(MemoryInfo& info, SIZE_UNIT unit) const;
    // 0 for an unknown target.
    int64_t getDiskFreeSpace(uint32_t target, SIZE_UNIT unit) const;
    float getBatteryLevel() const;
    bool isExternalPowerSupplyConnected() const;
    const char* getTrustStorePath() const { return trustStorePath.c_str(); }

    const std::string osVersion;
    const float osVersionCode;
    const std::string modelName;
    const std::string versionName;
    const std::string versionCode;
    const std::string androidId;
    const std::string countryCode;
    const std::string currencyCode;
    // The certificates that the phone trusts; empty when it doesn't say.
    const std::string trustStorePath;

private:
    LTAppPlatform();
};

}  // namespace lussetBase
