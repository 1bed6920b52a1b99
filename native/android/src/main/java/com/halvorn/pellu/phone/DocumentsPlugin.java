package com.halvorn.pellu.phone;

import android.content.ActivityNotFoundException;
import android.content.Intent;
import android.net.Uri;
import android.os.Build;
import androidx.core.content.FileProvider;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.io.File;
import java.io.FileOutputStream;
import java.io.IOException;

/** Opens a file in the app that the user has for it; an Android package in the system's installer. */
@CapacitorPlugin(name = "PelluDocuments")
public class DocumentsPlugin extends Plugin {

    private static final String PACKAGE = "application/vnd.android.package-archive";

    @PluginMethod
    public void open(PluginCall call) {
        File file = Files.at(call.getString("path", ""));
        String type = Files.typeOf(file);
        try {
            Intent view = new Intent(Intent.ACTION_VIEW);
            view.setDataAndType(type.equals(PACKAGE) ? packageAddress(file) : sharedAddress(file), type);
            view.addFlags(Intent.FLAG_GRANT_READ_URI_PERMISSION);
            getActivity().startActivity(view);
            call.resolve();
        } catch (ActivityNotFoundException error) {
            call.reject("没有可以打开该文件的应用", error);
        } catch (IOException | RuntimeException error) {
            call.reject("无法打开该文件", error);
        }
    }

    private Uri sharedAddress(File file) {
        return FileProvider.getUriForFile(getContext(), getContext().getPackageName() + ".fileprovider", file);
    }

    /** The installer of Android 6 takes nothing but a file that it can read by itself. */
    private Uri packageAddress(File file) throws IOException {
        if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.N) return sharedAddress(file);
        File copy = new File(getContext().getExternalCacheDir(), file.getName());
        Files.copy(file, new FileOutputStream(copy));
        return Uri.fromFile(copy);
    }
}
