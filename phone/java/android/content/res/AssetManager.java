package android.content.res;

/** The packaged assets: the native side reads them from this folder. */
public final class AssetManager {
    private final String folder;

    public AssetManager(String folder) {
        this.folder = folder;
    }

    public String getFolder() {
        return folder;
    }
}
