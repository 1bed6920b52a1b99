package com.halvorn.pellu.phone;

import android.os.Bundle;
import android.speech.tts.TextToSpeech;
import android.speech.tts.UtteranceProgressListener;
import android.speech.tts.Voice;
import com.getcapacitor.JSArray;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.util.ArrayList;
import java.util.Collections;
import java.util.HashMap;
import java.util.List;
import java.util.Locale;
import java.util.Set;

/**
 * Speaks through the phone's own engine, which runs on when the page starts anew. Engines come from many makers, and
 * what they throw would end the app.
 */
@CapacitorPlugin(name = "PelluSpeech")
public class SpeechPlugin extends Plugin {

    private TextToSpeech engine;
    private Integer status;
    private final List<PluginCall> waiting = new ArrayList<>();

    @PluginMethod
    public synchronized void start(PluginCall call) {
        waiting.add(call);
        if (status != null) answerStart();
        else if (engine == null) startEngine();
    }

    private void startEngine() {
        try {
            engine = new TextToSpeech(getContext(), this::onStarted);
        } catch (RuntimeException error) {
            onStarted(TextToSpeech.ERROR);
        }
    }

    private synchronized void onStarted(int status) {
        this.status = status;
        // The older listener must not be set too: it would take this one's place, and no start would be told.
        if (status == TextToSpeech.SUCCESS) attempt(() -> engine.setOnUtteranceProgressListener(new Progress()));
        answerStart();
    }

    private void answerStart() {
        for (PluginCall call : waiting) call.resolve(new JSObject().put("status", status));
        waiting.clear();
    }

    @PluginMethod
    public void speak(PluginCall call) {
        attempt(() -> engine.setLanguage(localeOf(call.getString("language", "zh-CN"))));
        attempt(() -> engine.setPitch(call.getFloat("pitch", 1f)));
        attempt(() -> engine.setSpeechRate(call.getFloat("rate", 1f)));
        attempt(() -> chooseVoice(call.getString("voice", "")));
        try {
            call.resolve(new JSObject().put("code", handOver(call)));
        } catch (RuntimeException error) {
            call.reject(error.getMessage(), error);
        }
    }

    private int handOver(PluginCall call) {
        String id = call.getString("id", "");
        String text = call.getString("text", "");
        int queue = Boolean.TRUE.equals(call.getBoolean("append")) ? TextToSpeech.QUEUE_ADD : TextToSpeech.QUEUE_FLUSH;
        try {
            return engine.speak(text, queue, new Bundle(), id);
        } catch (RuntimeException error) {
            HashMap<String, String> parameters = new HashMap<>();
            parameters.put(TextToSpeech.Engine.KEY_PARAM_UTTERANCE_ID, id);
            return engine.speak(text, queue, parameters);
        }
    }

    @PluginMethod
    public void stop(PluginCall call) {
        if (engine != null) attempt(engine::stop);
        call.resolve();
    }

    /** An engine that fails half way has named some of its voices. */
    @PluginMethod
    public void voices(PluginCall call) {
        JSArray voices = new JSArray();
        attempt(() -> {
            for (Voice voice : knownVoices()) {
                Locale locale = voice.getLocale();
                String language = locale == null ? "zh-CN" : locale.toLanguageTag();
                String name = voice.getName();
                voices.put(new JSObject().put("id", name).put("name", name).put("language", language));
            }
        });
        call.resolve(new JSObject().put("voices", voices));
    }

    @Override
    protected void handleOnDestroy() {
        if (engine != null) attempt(engine::shutdown);
    }

    private Set<Voice> knownVoices() {
        Set<Voice> voices = engine.getVoices();
        return voices == null ? Collections.emptySet() : voices;
    }

    private void chooseVoice(String name) {
        for (Voice voice : knownVoices()) {
            if (voice.getName().equals(name)) {
                engine.setVoice(voice);
                return;
            }
        }
    }

    private static Locale localeOf(String tag) {
        String[] parts = tag.split("-");
        return parts.length > 1 ? new Locale(parts[0], parts[1].toUpperCase(Locale.ROOT)) : new Locale(parts[0]);
    }

    /** What an engine refuses keeps its value; the text is spoken all the same. */
    private static void attempt(Runnable setting) {
        try {
            setting.run();
        } catch (RuntimeException ignored) {}
    }

    private class Progress extends UtteranceProgressListener {

        @Override
        public void onStart(String id) {
            tell("start", id);
        }

        @Override
        public void onDone(String id) {
            tell("done", id);
        }

        @Override
        public void onError(String id) {
            tell("error", id);
        }

        private void tell(String event, String id) {
            notifyListeners(event, new JSObject().put("id", id));
        }
    }
}
