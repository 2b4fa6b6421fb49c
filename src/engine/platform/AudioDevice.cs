using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Pushes mixed blocks into the system's sound device from a thread of its own, 60 ms ahead.</summary>
internal static unsafe class AudioDevice
{
    const int Ahead = Mixer.Rate * 60 / 1000 * Frame, Frame = 2 * sizeof(float);          // bytes
    static SDL_AudioStream* stream;
    static Thread? thread;
    static volatile bool isOpen;

    /// <summary>Without a device the game plays on in silence.</summary>
    public static bool Open()
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)) return Refused();
        var spec = new SDL_AudioSpec { channels = 2, format = SDL_AudioFormat.SDL_AUDIO_F32LE, freq = Mixer.Rate };
        stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &spec, null, 0);
        if (stream == null || !SDL_ResumeAudioStreamDevice(stream)) return Refused();
        Speaker.HasDevice = isOpen = true;
        thread = new Thread(Push) { Name = "Sound", IsBackground = true, Priority = ThreadPriority.AboveNormal };
        thread.Start();
        return true;
    }

    static bool Refused()
    {
        Log.Warning($"No sound device, the game plays on in silence: {SDL_GetError()}");
        return false;
    }

    static void Push()
    {
        var block = new float[Mixer.Block * 2];
        while (isOpen)
        {
            if (SDL_GetAudioStreamQueued(stream) >= Ahead)
            {
                Thread.Sleep(4);
                continue;
            }
            Mixer.Mix(block);
            Speaker.Listener?.Invoke(block);
            fixed (float* first = block)
                if (!SDL_PutAudioStreamData(stream, (nint)first, block.Length * sizeof(float))) Thread.Sleep(20);
        }
    }

    public static void Close()
    {
        if (!isOpen) return;
        isOpen = false;
        thread?.Join();
        SDL_DestroyAudioStream(stream);
        Speaker.HasDevice = false;
    }
}
