using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Pushes mixed blocks into the system's sound device from a thread of its own, 30 ms ahead.</summary>
internal static unsafe partial class AudioDevice
{
    const int Patience = 500, Again = 3000, Seldom = 30_000, Farewell = 100;              // ms
    const int Frame = 2 * sizeof(float), Block = Mixer.Block * Frame;                     // bytes
    const int Stored = 15 * Block, Storing = 40;                                          // ms, at most, to fill it
    const double BlockLasts = 990.0 * Mixer.Block / Mixer.Rate;                           // ms, and a hair less: no two clocks run alike
    static int ahead = 3 * Block;
    internal static SDL_AudioStream* Stream;
    static Thread? thread, server;
    static volatile bool isOpen;
    static bool isMissed;
    static long lookAt;
    static int pause;

    /// <summary>Without a device the game plays on in silence.</summary>
    public static void Open()
    {
        isMissed = false;
        Try(Begin);
    }

    /// <summary>What sounded until now was just stopped: it fades before the device goes.</summary>
    public static void Close()
    {
        if (Speaker.HasDevice) Thread.Sleep(Farewell);
        Try(End);
    }

    // Linux has sound servers that hang: they answer after a minute, or never. So another thread talks to them, and the game goes on after a moment.
    // Until then it stands still, as SDL would have all this on the main thread, except to let go of a device.
    static void Try(ThreadStart act, int wait = Patience)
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
        if (OperatingSystem.IsLinux()) Hush();
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, $"{Mixer.Block}");                    // a touch is heard at once
        var spec = new SDL_AudioSpec { channels = 2, format = SDL_AudioFormat.SDL_AUDIO_F32LE, freq = Mixer.Rate };
        bool isFound = SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);                        // if not, SDL only names the last library that it tried
        Stream = isFound ? SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &spec, null, 0) : null;
        bool isThere = Stream != null && SDL_ResumeAudioStreamDevice(Stream);
        if (!isThere && !isMissed) Log.Warning("No sound device, the game plays on in silence" + (isFound ? $": {SDL_GetError()}" : ""));
        if (!isThere || isMissed) Miss(isMissed ? Math.Min(2 * pause, Seldom) : Again);        // what has come back is looked at once more: it may be deaf
        if (!isThere) return;
        int portion = 0;
        SDL_AudioSpec own;
        if (SDL_GetAudioDeviceFormat(SDL_GetAudioStreamDevice(Stream), &own, &portion)) ahead = Math.Max(ahead, Ahead(portion, own.freq));
        Speaker.HasDevice = isOpen = true;
        thread = new Thread(Push) { Name = "Sound", IsBackground = true, Priority = ThreadPriority.AboveNormal };
        thread.Start();
    }

    static void End()
    {
        if (!isOpen) return;
        isOpen = false;
        thread?.Join();
        Speaker.HasDevice = false;
        SDL_DestroyAudioStream(Stream);
    }

    // Without a sound card, Linux's own library writes eight lines at each try. Ours says it in one.
    static void Hush()
    {
        try { snd_lib_error_set_handler(&Ignore); }
        catch (Exception error) when (error is DllNotFoundException or EntryPointNotFoundException) { }
    }

    [LibraryImport("libasound.so.2")]
    private static partial void snd_lib_error_set_handler(delegate* unmanaged[Cdecl]<nint, int, nint, int, nint, void> handler);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Ignore(nint file, int line, nint function, int error, nint text) { }

    // A device that takes more at once needs more in store, or it would stutter.
    static int Ahead(int portion, int rate) => ((int)((long)portion * Mixer.Rate / Math.Max(1, rate)) / Mixer.Block + 2) * Block;

    static void Push()
    {
        float[] block = new float[Mixer.Block * 2];
        long taken = Environment.TickCount64;
        double due = taken;                                                               // when all that was taken will have been heard
        while (isOpen)
        {
            long now = Environment.TickCount64;
            // What leads nowhere may take all at once: lines would be over before they were said.
            if (due > now + Patience || SDL_GetAudioStreamQueued(Stream) + Block > ahead)
            {
                // An unplugged headset may take nothing more: the game's voices must end all the same.
                if (now - taken > Patience) Speaker.HasDevice = false;
                Thread.Sleep(3);
                continue;
            }
            taken = now;
            due = Math.Max(due, now) + BlockLasts;
            Speaker.HasDevice = true;
            Mixer.Mix(block);
            Speaker.Listener?.Invoke(block);
            fixed (float* first = block)
                if (!SDL_PutAudioStreamData(Stream, (nint)first, block.Length * sizeof(float))) Thread.Sleep(20);
        }
    }

    /// <summary>All threads are about to stand still: what is heard meanwhile has to be in store by then.</summary>
    internal static void StoreUp()
    {
        if (!Speaker.HasDevice) return;
        int usual = ahead;
        ahead += Stored;
        for (long end = Environment.TickCount64 + Storing; SDL_GetAudioStreamQueued(Stream) + Block <= ahead && Environment.TickCount64 < end;) Thread.Sleep(1);
        ahead = usual;
    }

    static void Miss(int wait) => (isMissed, pause, lookAt) = (true, wait, Environment.TickCount64 + wait);

    /// <summary>A device has gone, maybe ours. Where another one is left the sound moves there by itself.</summary>
    internal static void Lose()
    {
        if (isOpen) Miss(Again);
    }

    /// <summary>Without any device the system's sound begins anew: its server may have done so, or somebody plugs in a headset. That costs a picture,
    /// so a computer without sound is asked ever more seldom.</summary>
    internal static void Recover()
    {
        if (server is { IsAlive: true }) return;
        if (isOpen && !isMissed && !Speaker.HasDevice) Miss(2 * Again);                        // out of reach for a moment, or for ever and nobody says so
        if (!isMissed || Environment.TickCount64 < lookAt) return;
        int left = 0;
        if (Speaker.HasDevice) SDL_free(SDL_GetAudioPlaybackDevices(&left));
        if (left > 0) isMissed = false;
        else if (isOpen) Try(End, wait: 0);                                                    // one that hangs is given back when it answers
        else Try(static () =>
        {
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
            Begin();
        });
    }
}
