package com.halvorn.pellu.phone;

import android.net.Uri;
import android.webkit.MimeTypeMap;
import java.io.File;
import java.io.FileInputStream;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;
import java.util.Locale;

final class Files {

    static File at(String address) {
        return new File(Uri.parse(address).getPath());
    }

    /** By the extension alone: Android's own way to find it in an address gives up at Chinese names. */
    static String typeOf(File file) {
        String name = file.getName();
        String extension = name.substring(name.lastIndexOf('.') + 1).toLowerCase(Locale.ROOT);
        String type = MimeTypeMap.getSingleton().getMimeTypeFromExtension(extension);
        return type == null ? "application/octet-stream" : type;
    }

    static void copy(File file, OutputStream target) throws IOException {
        try (InputStream source = new FileInputStream(file); OutputStream open = target) {
            byte[] piece = new byte[1 << 16];
            for (int length; (length = source.read(piece)) > 0;) open.write(piece, 0, length);
        }
    }
}
