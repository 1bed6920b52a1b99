package com.halvorn.pellu.phone;

import android.Manifest;
import android.content.ContentResolver;
import android.content.ContentValues;
import android.net.Uri;
import android.os.Build;
import android.provider.MediaStore;
import com.getcapacitor.PermissionState;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import com.getcapacitor.annotation.Permission;
import com.getcapacitor.annotation.PermissionCallback;
import java.io.File;
import java.io.IOException;

/** Adds pictures and videos to the photo album. Android 9 and older ask the user first. */
@CapacitorPlugin(
    name = "PelluAlbum",
    permissions = @Permission(alias = "album", strings = { Manifest.permission.WRITE_EXTERNAL_STORAGE })
)
public class AlbumPlugin extends Plugin {

    @PluginMethod
    public void save(PluginCall call) {
        if (mayWrite()) write(call);
        else requestPermissionForAlias("album", call, "onAnswer");
    }

    private boolean mayWrite() {
        return Build.VERSION.SDK_INT >= Build.VERSION_CODES.Q || getPermissionState("album") == PermissionState.GRANTED;
    }

    @PermissionCallback
    private void onAnswer(PluginCall call) {
        if (mayWrite()) getBridge().execute(() -> write(call));
        else call.reject("没有存储权限");
    }

    private void write(PluginCall call) {
        File file = Files.at(call.getString("uri", ""));
        String type = Files.typeOf(file);
        Uri album = type.startsWith("video/")
            ? MediaStore.Video.Media.EXTERNAL_CONTENT_URI
            : MediaStore.Images.Media.EXTERNAL_CONTENT_URI;
        ContentValues details = new ContentValues();
        details.put(MediaStore.MediaColumns.DISPLAY_NAME, file.getName());
        details.put(MediaStore.MediaColumns.MIME_TYPE, type);

        ContentResolver media = getContext().getContentResolver();
        Uri entry = null;
        try {
            entry = media.insert(album, details);
            Files.copy(file, media.openOutputStream(entry));
            call.resolve();
        } catch (IOException | RuntimeException error) {
            if (entry != null) media.delete(entry, null, null);
            call.reject("保存失败", error);
        }
    }
}
