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
    static Thread? thread, server;
    static volatile bool isOpen;
    static bool isLost;
    static long retryAt;
    static int backoff;

    /// <summary>Without a device the game plays on in silence.</summary>
    public static void Open()
    {
        isLost = false;
        RunWithTimeout(Begin);
    }

    /// <summary>Waits until what was just stopped has faded out.</summary>
    public static void Close()
    {
        if (AudioOutput.HasDevice) Thread.Sleep(FadeOutTime);
        RunWithTimeout(End);
    }

    // Linux has sound servers that hang: they answer after a minute, or never. So another thread talks to them, and the game goes on after a timeout.
    // It blocks until then because SDL wants these calls on the main thread, except for closing a device.
    static void RunWithTimeout(ThreadStart act, int wait = Timeout)
    {
        if (!OperatingSystem.IsLinux()) act();
        else if (server?.Join(wait) != false)
        {
            server = new(act) { Name = "Sound server", IsBackground = true };
            server.Start();
            server.Join(wait);
        }
    }

    static void Begin()
    {
        if (OperatingSystem.IsLinux()) SilenceAlsaErrors();
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, $"{Mixer.BlockSize}");                // low latency: a touch is heard at once
        var spec = new SDL_AudioSpec { channels = 2, format = SDL_AudioFormat.SDL_AUDIO_F32LE, freq = Mixer.SampleRate };
        bool isFound = SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);                        // if not, SDL's error only names the last library it tried
        Stream = isFound ? SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &spec, null, 0) : null;
        bool isThere = Stream != null && SDL_ResumeAudioStreamDevice(Stream);
        if (!isThere && !isLost) Log.Warning("No audio device, the game runs without sound" + (isFound ? $": {SDL_GetError()}" : ""));
        if (!isThere || isLost) ScheduleRetry(isLost ? Math.Min(2 * backoff, MaxRetryDelay) : RetryDelay);  // a returned device is checked again: it may be dead
        if (!isThere) return;
        int portion = 0;
        SDL_AudioSpec own;
        if (SDL_GetAudioDeviceFormat(SDL_GetAudioStreamDevice(Stream), &own, &portion)) queueTarget = Math.Max(queueTarget, GetQueueTarget(portion, own.freq));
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
        SDL_DestroyAudioStream(Stream);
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
    static int GetQueueTarget(int portion, int rate) => ((int)((long)portion * Mixer.SampleRate / Math.Max(1, rate)) / Mixer.BlockSize + 2) * BlockSize;

    static void Push()
    {
        float[] block = new float[Mixer.BlockSize * 2];
        long taken = Environment.TickCount64;
        double due = taken;                                                               // when everything taken so far will have been heard
        while (isOpen)
        {
            long now = Environment.TickCount64;
            // A device without an output may take everything at once: spoken lines would be over before they were heard.
            if (due > now + Timeout || SDL_GetAudioStreamQueued(Stream) + BlockSize > queueTarget)
            {
                // An unplugged headset may take nothing more: the game's voices must end all the same.
                if (now - taken > Timeout) AudioOutput.HasDevice = false;
                Thread.Sleep(3);
                continue;
            }
            taken = now;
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
        int usual = queueTarget;
        queueTarget += PrebufferSize;
        for (long end = Environment.TickCount64 + PrebufferTimeout; SDL_GetAudioStreamQueued(Stream) + BlockSize <= queueTarget && Environment.TickCount64 < end;) Thread.Sleep(1);
        queueTarget = usual;
    }

    static void ScheduleRetry(int wait) => (isLost, backoff, retryAt) = (true, wait, Environment.TickCount64 + wait);

    /// <summary>A device was removed, maybe this one. If another is left, the sound moves there by itself.</summary>
    internal static void OnDeviceRemoved()
    {
        if (isOpen) ScheduleRetry(RetryDelay);
    }

    /// <summary>Restarts the audio system while there is no device: its server may have restarted, or somebody plugs in a headset. Each try costs a
    /// frame, so a computer without sound is tried less and less often.</summary>
    internal static void Recover()
    {
        if (server is { IsAlive: true }) return;
        if (isOpen && !isLost && !AudioOutput.HasDevice) ScheduleRetry(2 * RetryDelay);        // unreachable for a moment, or for good without notice
        if (!isLost || Environment.TickCount64 < retryAt) return;
        int left = 0;
        if (AudioOutput.HasDevice) SDL_free(SDL_GetAudioPlaybackDevices(&left));
        if (left > 0) isLost = false;
        else if (isOpen) RunWithTimeout(End, wait: 0);                                         // a hanging device is closed when it answers
        else RunWithTimeout(static () =>
        {
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
            Begin();
        });
    }
}
