/*
 * Collects facts about the phone and the application from a Java manager class. The first
 * instance() builds the single object and fetches the constant ones into its fields; memory, disk
 * and battery figures are asked for at each call. A question that Java leaves unanswered gives an
 * empty text, 0 or false.
 */
#include "framework/platform/LTAppPlatform.h"

#include "engine/JavaClass.h"

namespace lussetBase {

namespace {

const engine::JavaClass g_manager(JAVA_PACKAGE "LTAppPlatformManager");

std::string askText(const char* method) {
    return g_manager.call<std::string>(method).value_or("");
}

int64_t askSize(const char* method, LTAppPlatform::SIZE_UNIT unit) {
    // Takes Java's figure as bytes and drops 10 bits for each step of the unit, rounding down:
    // 5,000,000 bytes in SIZE_UNIT_MB are shifted by 20 and give 4. The order of SIZE_UNIT's
    // values matters for this.
    return g_manager.call<int64_t>(method).value_or(0) >> (10 * unit);
}

}  // namespace

LTAppPlatform* LTAppPlatform::instance() {
    static LTAppPlatform platform;
    return &platform;
}

LTAppPlatform::LTAppPlatform()
    : osVersion(askText("getOsVersion")),
      osVersionCode(static_cast<float>(g_manager.call<int32_t>("getOsVersionCode").value_or(0))),
      modelName(askText("getModelName")),
      versionName(askText("getVersionName")),
      versionCode(askText("getVersionCode")),
      androidId(askText("getAndroidID")),
      countryCode(askText("getCountryCode")),
      currencyCode(askText("getCurrencyCode")),
      trustStorePath(askText("getTrustStorePath")) {}

int64_t LTAppPlatform::getUsedMemorySize(SIZE_UNIT unit) const {
    // Added up in bytes and converted once, so that rounding doesn't count twice: 1.5 MB and 1.5
    // MB give 3, where converting them first would give 1 + 1 = 2.
    const int64_t bytes = askSize("getNativeHeapAllocatedSize", SIZE_UNIT_BYTE) +
                          askSize("getDalvikHeapAllocatedSize", SIZE_UNIT_BYTE);
    return bytes >> (10 * unit);
}

bool LTAppPlatform::getMemoryInfo(MemoryInfo& info, SIZE_UNIT unit) const {
    // Each figure is a separate call to Java, so they are not one snapshot: usedSize may differ
    // from the sum of the two allocated sizes read after it.
    info.usedSize = getUsedMemorySize(unit);
    info.nativeHeapSize = askSize("getNativeHeapSize", unit);
    info.nativeHeapAllocatedSize = askSize("getNativeHeapAllocatedSize", unit);
    info.nativeHeapFreeSize = askSize("getNativeHeapFreeSize", unit);
    info.dalvikHeapTotalSize = askSize("getDalvikHeapTotalSize", unit);
    info.dalvikHeapMaxSize = askSize("getDalvikHeapMaxSize", unit);
    info.dalvikHeapFreeSize = askSize("getDalvikHeapFreeSize", unit);
    info.dalvikHeapAllocatedSize = askSize("getDalvikHeapAllocatedSize", unit);
    info.dalvikPss = askSize("getDalvikPss", unit);
    info.nativePss = askSize("getNativePss", unit);
    info.otherPss = askSize("getOtherPss", unit);
    info.totalPss = askSize("getTotalPss", unit);
    info.lowMemory = g_manager.call<bool>("isLowMemory").value_or(false);
    info.threshold = askSize("getThreshold", unit);
    info.availMem = askSize("getAvailMem", unit);
    return true;
}

int64_t LTAppPlatform::getDiskFreeSpace(uint32_t target, SIZE_UNIT unit) const {
    // The targets are bits. With both set, the internal storage wins and the external one isn't
    // asked.
    if (target & DFI_TARGET_INTERNAL) {
        return askSize("getDiskFreeSpaceInternal", unit);
    }
    return target & DFI_TARGET_EXTERNAL ? askSize("getDiskFreeSpaceExternal", unit) : 0;
}

float LTAppPlatform::getBatteryLevel() const {
    return g_manager.call<float>("getBatteryLevel").value_or(0);
}

bool LTAppPlatform::isExternalPowerSupplyConnected() const {
    return g_manager.call<bool>("isExternalPowerSupplyConnected").value_or(false);
}

}  // namespace lussetBase
