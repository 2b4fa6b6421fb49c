using System.Net.Sockets;
using static SDL.SDL3;

namespace Velmora.Tests.Engine;

public sealed unsafe class AudioDeviceTests
{
    /// Like an unplugged headset: whatever waits for the end of a sentence must not wait forever.
    [Fact]
    public void Sounds_play_on_while_the_device_is_stalled() => RunWithDevice(game =>
    {
        foreach (bool isPlugged in (bool[])[true, false, true])
        {
            if (isPlugged) SDL_ResumeAudioStreamDevice(AudioDevice.Stream);
            else SDL_PauseAudioStreamDevice(AudioDevice.Stream);
            Assert.True(SpinWait.SpinUntil(() => AudioOutput.HasDevice == isPlugged, 5000));
            double before = AudioOutput.Clock;
            if (isPlugged) Assert.True(SpinWait.SpinUntil(() => AudioOutput.Clock > before + 0.1, 5000));
            else
            {
                game.Seconds(1);
                Assert.Equal(1, AudioOutput.Clock - before, 0.05);
            }
        }
    });

    /// Some sound servers restart without telling anybody.
    [Fact]
    public void A_stalled_device_is_reopened() => RunWithDevice(_ =>
    {
        SDL_PauseAudioStreamDevice(AudioDevice.Stream);
        Assert.True(SpinWait.SpinUntil(() => !AudioOutput.HasDevice, 5000));
        Assert.True(SpinWait.SpinUntil(TryRecover, 20_000));
    });

    [Fact]
    public void A_device_that_consumes_everything_at_once_does_not_speed_up_the_clock() => RunWithDevice(_ =>
    {
        long start = Environment.TickCount64;
        Thread.Sleep(2000);
        Assert.InRange(AudioOutput.Clock, 0, (Environment.TickCount64 - start) / 1000.0 + 1);
    }, timeScale: "0");

    static bool TryRecover()
    {
        AudioDevice.Recover();
        return AudioOutput.HasDevice;
    }

    static void RunWithDevice(Action<Headless> test, string timeScale = "1")
    {
        using var game = Headless.Start();
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy");
        SDL_SetHint(SDL_HINT_AUDIO_DUMMY_TIMESCALE, timeScale);
        AudioDevice.Open();
        try { test(game); }
        finally
        {
            CloseDevice();
            SDL_ResetHint(SDL_HINT_AUDIO_DUMMY_TIMESCALE);
        }
    }

    // On a busy machine, Close returns before the device is closed.
    static void CloseDevice()
    {
        AudioDevice.Close();
        Assert.True(SpinWait.SpinUntil(() => !AudioDevice.IsServerBusy, 60_000));
        SDL_QuitSubSystem(SDL.SDL_InitFlags.SDL_INIT_AUDIO);
        SDL_ResetHint(SDL_HINT_AUDIO_DRIVER);
    }

    /// Garbage collection between two screens stops all threads, on a slow machine for a tenth of a second. The music would drop out.
    [Fact]
    public void Music_plays_on_while_all_threads_are_suspended()
    {
        using var game = Headless.Start();
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy");
        AudioDevice.Open();
        try
        {
            Assert.True(SpinWait.SpinUntil(() => AudioOutput.HasDevice, 5000));
            Assert.True(SpinWait.SpinUntil(() =>
            {
                AudioDevice.Prebuffer();
                return GetQueuedSeconds() > 0.1;
            }, 5000));
            Assert.True(SpinWait.SpinUntil(() => GetQueuedSeconds() < 0.06, 5000), "the queue stays long, so a touch is heard late");
        }
        finally
        {
            CloseDevice();
        }

        static double GetQueuedSeconds() => SDL_GetAudioStreamQueued(AudioDevice.Stream) / (2.0 * sizeof(float) * AudioOutput.SampleRate);
    }

    /// Either there was no device, or a sound server that does not respond.
    [Theory, InlineData("none"), InlineData("pulseaudio")]
    public void A_device_that_appears_later_is_used(string driver)
    {
        using var game = Headless.Start();
        string socketPath = Path.Combine(Directory.CreateTempSubdirectory().FullName, "deaf");
        using var server = new Socket(AddressFamily.Unix, SocketType.Stream, ProtocolType.Unspecified);
        server.Bind(new UnixDomainSocketEndPoint(socketPath));
        server.Listen();
        SDL_setenv_unsafe("PULSE_SERVER", "unix:" + socketPath, 1);
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, driver);
        try
        {
            long start = Environment.TickCount64;
            AudioDevice.Open();
            Assert.InRange(Environment.TickCount64 - start, 0, 10_000);
            Assert.False(AudioOutput.HasDevice);
            server.Dispose();
            SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy");
            Assert.True(SpinWait.SpinUntil(TryRecover, 20_000));
        }
        finally
        {
            CloseDevice();
            SDL_unsetenv_unsafe("PULSE_SERVER");
            Directory.Delete(Path.GetDirectoryName(socketPath)!, true);
        }
    }
}
