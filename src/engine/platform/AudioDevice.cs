using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Feeds mixed blocks to the system's sound device from a thread of its own, 30 ms ahead.</summary>
internal static unsafe partial class AudioDevice
{
    const int Timeout = 500, RetryDelay = 3000, MaxRetryDelay = 30_000, FadeOutTime = 100;  // ms
    const int FrameSize = 2 * sizeof(float), BlockSize = Mixer.BlockSize * FrameSize;     // bytes
    const int PrebufferSize = 15 * BlockSize, PrebufferTimeout = 40;                      // bytes; ms, at most, to fill them
    const double BlockDuration = 990.0 * Mixer.BlockSize / Mixer.SampleRate;              // ms, slightly short: no two clocks run alike
    static int queueTarget = 3 * BlockSize;
    internal static SDL_AudioStream* Stream;
    static readonly Lock streamLock = new();             // keeps the stream alive while the main thread reads its queue
    static Thread? thread, serverThread;
    static volatile bool isOpen;
    static bool isRetryScheduled;
    static long retryAt;
    static int backoff;

    /// <summary>Without a device the game plays on in silence.</summary>
    public static void Open()
    {
        isRetryScheduled = false;
        RunWithTimeout(Begin);
    }

    /// <summary>Waits until what was just stopped has faded out.</summary>
    public static void Close()
    {
        if (AudioOutput.HasDevice) Thread.Sleep(FadeOutTime);
        RunWithTimeout(End);
    }

    /// <summary>The device is still being opened or closed.</summary>
    internal static bool IsServerBusy => serverThread is { IsAlive: true };

    // Linux has sound servers that hang: they answer after a minute, or never. So another thread talks to them, and the game goes on after a timeout.
    // It blocks until then because SDL wants these calls on the main thread, except for closing a device.
    static void RunWithTimeout(ThreadStart action, int timeout = Timeout)
    {
        if (!OperatingSystem.IsLinux()) action();
        else if (serverThread?.Join(timeout) != false)
        {
            serverThread = new(action) { Name = "Sound server", IsBackground = true };
            serverThread.Start();
            serverThread.Join(timeout);
        }
    }

    static void Begin()
    {
        if (OperatingSystem.IsLinux()) SilenceAlsaErrors();
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, $"{Mixer.BlockSize}");                // low latency: a touch is heard at once
        var spec = new SDL_AudioSpec { channels = 2, format = SDL_AudioFormat.SDL_AUDIO_F32LE, freq = Mixer.SampleRate };
        bool hasDriver = SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);                      // if not, SDL's error only names the last library it tried
        Stream = hasDriver ? SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &spec, null, 0) : null;
        bool isWorking = Stream != null && SDL_ResumeAudioStreamDevice(Stream);
        if (!isWorking && !isRetryScheduled) Log.Warning("No audio device, the game runs without sound" + (hasDriver ? $": {SDL_GetError()}" : ""));
        // a returned device is checked again: it may be dead
        if (!isWorking || isRetryScheduled) ScheduleRetry(isRetryScheduled ? Math.Min(2 * backoff, MaxRetryDelay) : RetryDelay);
        if (!isWorking) return;
        int deviceFrames = 0;
        SDL_AudioSpec deviceSpec;
        if (SDL_GetAudioDeviceFormat(SDL_GetAudioStreamDevice(Stream), &deviceSpec, &deviceFrames))
            queueTarget = Math.Max(queueTarget, GetQueueTarget(deviceFrames, deviceSpec.freq));
        AudioOutput.HasDevice = isOpen = true;
        thread = new Thread(Push) { Name = "Sound", IsBackground = true, Priority = ThreadPriority.AboveNormal };
        thread.Start();
    }

    static void End()
    {
        if (!isOpen) return;
        isOpen = false;
        thread?.Join();
        AudioOutput.HasDevice = false;
        var closing = Stream;
        lock (streamLock) Stream = null;
        SDL_DestroyAudioStream(closing);
    }

    // Without a sound card, ALSA prints eight lines at each try. The warning in Begin is enough.
    static void SilenceAlsaErrors()
    {
        try { snd_lib_error_set_handler(&Ignore); }
        catch (Exception error) when (error is DllNotFoundException or EntryPointNotFoundException) { }
    }

    [LibraryImport("libasound.so.2")]
    private static partial void snd_lib_error_set_handler(delegate* unmanaged[Cdecl]<nint, int, nint, int, nint, void> handler);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Ignore(nint file, int line, nint function, int error, nint text) { }

    // A device that takes more at once needs a longer queue, or it would stutter.
    static int GetQueueTarget(int deviceFrames, int rate) => ((int)((long)deviceFrames * Mixer.SampleRate / Math.Max(1, rate)) / Mixer.BlockSize + 2) * BlockSize;

    static void Push()
    {
        float[] block = new float[Mixer.BlockSize * 2];
        long lastMixTime = Environment.TickCount64;
        double due = lastMixTime;                                                         // when everything taken so far will have been heard
        while (isOpen)
        {
            long now = Environment.TickCount64;
            // A device without an output may take everything at once: spoken lines would be over before they were heard.
            if (due > now + Timeout || SDL_GetAudioStreamQueued(Stream) + BlockSize > queueTarget)
            {
                // An unplugged headset may take nothing more: the game's voices must end all the same.
                if (now - lastMixTime > Timeout) AudioOutput.HasDevice = false;
                Thread.Sleep(3);
                continue;
            }
            lastMixTime = now;
            due = Math.Max(due, now) + BlockDuration;
            AudioOutput.HasDevice = true;
            Mixer.Mix(block);
            AudioOutput.OnMixed?.Invoke(block);
            fixed (float* first = block)
                if (!SDL_PutAudioStreamData(Stream, (nint)first, block.Length * sizeof(float))) Thread.Sleep(20);
        }
    }

    /// <summary>Fills the queue before all threads are halted, so that the sound goes on meanwhile.</summary>
    internal static void Prebuffer()
    {
        if (!AudioOutput.HasDevice) return;
        int normalTarget = queueTarget;
        queueTarget += PrebufferSize;
        for (long end = Environment.TickCount64 + PrebufferTimeout;
            HasRoom() && Environment.TickCount64 < end;) Thread.Sleep(1);
        queueTarget = normalTarget;

        static bool HasRoom()
        {
            lock (streamLock) return Stream != null && SDL_GetAudioStreamQueued(Stream) + BlockSize <= queueTarget;
        }
    }

    static void ScheduleRetry(int delay) => (isRetryScheduled, backoff, retryAt) = (true, delay, Environment.TickCount64 + delay);

    /// <summary>A device was removed, maybe this one. If another is left, the sound moves there by itself.</summary>
    internal static void OnDeviceRemoved()
    {
        if (isOpen) ScheduleRetry(RetryDelay);
    }

    /// <summary>Restarts the audio system while there is no device: its server may have restarted, or somebody plugs in a headset. Each try costs a
    /// frame, so a computer without sound is tried less and less often.</summary>
    internal static void Recover()
    {
        if (IsServerBusy) return;
        if (isOpen && !isRetryScheduled && !AudioOutput.HasDevice) ScheduleRetry(2 * RetryDelay);  // unreachable for a moment, or for good without notice
        if (!isRetryScheduled || Environment.TickCount64 < retryAt) return;
        int deviceCount = 0;
        if (AudioOutput.HasDevice) SDL_free(SDL_GetAudioPlaybackDevices(&deviceCount));
        if (deviceCount > 0) isRetryScheduled = false;
        else if (isOpen) RunWithTimeout(End, timeout: 0);                                      // a hanging device is closed when it answers
        else RunWithTimeout(static () =>
        {
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
            Begin();
        });
    }
}
