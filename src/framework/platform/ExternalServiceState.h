#pragma once

// Switches for the services of others (attribution, social kit) that run on the Java side, which
// also keeps them.
class ExternalServiceState {
public:
    // True also for a switch that nobody knows.
    static bool getState(const char* name);
    static void setState(const char* name, bool isOn);
    static void enableState(const char* name) { setState(name, true); }
    static void disableState(const char* name) { setState(name, false); }

    // The switches that the application's configuration has.
    static void setStateWithAppConfig(bool hasSocialKit, bool hasAttribution);
    // Those that Java asks for when the application starts and comes back.
    static void enableStatesBeforeInitialize();
};
