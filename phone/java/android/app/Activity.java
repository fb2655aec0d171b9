package android.app;

import android.content.Context;
import android.content.res.AssetManager;
import java.io.File;

/** The application's window on the phone, as far as the native side asks for it. */
public class Activity extends Context {
    private final AssetManager assets;
    private final File files;

    protected Activity(File files, File assets) {
        this.files = files;
        this.assets = new AssetManager(assets.getAbsolutePath());
    }

    public AssetManager getAssets() {
        return assets;
    }

    public File getFilesDir() {
        return files;
    }
}
