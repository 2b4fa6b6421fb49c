using System.Diagnostics;

namespace Velmora.Tests.Engine;

/// Fewer pixels while frames take too long, and more again when there is time.
public class SharpnessTests
{
    static int Frames(double took, Func<bool> until, double picture = 0)
    {
        int frames = 0;
        for (; frames < 20000 && !until(); frames++) Sharpness.Note(took, 16, picture);
        return frames;
    }

    [Fact]
    public void Follows_the_time_that_frames_take()
    {
        using var game = Headless.Start();
        Assert.InRange(Frames(20, () => Sharpness.Scale < 1), 1, 30);           // all late: that is no hitch
        Frames(5, () => Sharpness.Scale >= 1);
        Frames(12, () => false);
        Assert.Equal(1, Sharpness.Scale);
        Assert.InRange(Frames(30, () => Sharpness.Scale < 0.75f), 1, 60);       // so late: at once by several steps
        Frames(20, () => false);
        Assert.Equal(0.6f, Sharpness.Scale);                     // never below
        int first = Frames(5, () => Sharpness.Scale > 0.65f);
        Frames(20, () => Sharpness.Scale < 0.65f);
        Assert.True(Frames(5, () => Sharpness.Scale > 0.65f) > first * 1.5f, "a rise that failed makes the next one wait longer");
        Frames(5, () => Sharpness.Scale >= 1);
        Assert.Equal(1, Sharpness.Scale);
        Assert.InRange(Frames(200, () => Sharpness.Scale < 1), 31, 60);         // nothing loads for so long
    }

    [Fact]
    public void A_card_gives_up_smooth_edges_before_pixels()
    {
        using var game = Headless.Start();
        Host.Samples = 4;
        Assert.InRange(Frames(20, () => Host.Samples == 0), 1, 30);
        Assert.Equal(1, Sharpness.Scale);
        for (int i = 0; i < 1000; i++) Sharpness.Note(Host.Samples > 0 ? 18 : 12, 16);
        Assert.Equal(0, Host.Samples);                           // there is no time for them
        Assert.InRange(Frames(5, () => Host.Samples == 4), 1, 600);
    }

    // So its times do not tell what it could do.
    [Fact]
    public void A_card_that_slows_down_while_it_has_little_to_do_gets_everything_back()
    {
        using var game = Headless.Start();
        Host.Samples = 4;
        Frames(24, () => Sharpness.Scale < 0.9f);
        Assert.InRange(Frames(13, () => Sharpness.Scale >= 1 && Host.Samples == 4), 1, 1200);
    }

    [Theory]
    [InlineData(8, 12, 4, 2)]                                    // it was late for a second only
    [InlineData(11, 15.5, 4, 2)]                                 // so was this one: just in time with them, as cards are that slow down while there is little to do
    [InlineData(6, 18, 0, 6)]                                    // they cost it three times as much
    [InlineData(13, 18, 0, 3)]
    public void Smooth_edges_do_not_come_and_go(double without, double with, int samples, int most)
    {
        using var game = Headless.Start();
        Host.Samples = 4;
        Frames(24, () => Host.Samples == 0);
        int changes = 1;
        for (int i = 0; i < 20000; i++)
        {
            int before = Host.Samples;
            Sharpness.Note(before > 0 ? with : without, 16);
            if (Host.Samples != before) changes++;
        }
        Assert.Equal(samples, Host.Samples);
        Assert.InRange(changes, 1, most);
    }

    // There is time for them on every other hill.
    [Fact]
    public void Smooth_edges_do_not_come_and_go_with_the_land()
    {
        using var game = Headless.Start();
        Host.Samples = 4;
        int changes = 0;
        for (int i = 0; i < 20000; i++)
        {
            int before = Host.Samples;
            Sharpness.Note((before > 0 ? 1.5 : 1) * (i / 1200 % 2 == 0 ? 6 : 12), 16);
            if (Host.Samples != before) changes++;
        }
        Assert.InRange(changes, 1, 8);
    }

    // New code is slow for a second; so is a heavy scene. Nobody waits for pixels then.
    [Fact]
    public void Keeps_its_pixels_while_the_game_itself_is_late()
    {
        using var game = Headless.Start();
        for (int i = 0; i < 300; i++) Sharpness.Note(24, 16, picture: 26, own: 23.5);
        Assert.Equal(1, Sharpness.Scale);
    }

    // A renderer with more threads than cores holds up the drawing itself, not the showing.
    [Fact]
    public void Hears_of_waits_in_the_midst_of_drawing()
    {
        double worked = ThreadClock.Now;
        Thread.Sleep(50);
        Assert.InRange(ThreadClock.Now - worked, 0, 0.02);
        long begun = Stopwatch.GetTimestamp();
        while (ThreadClock.Now - worked < 0.03) Assert.True(Stopwatch.GetElapsedTime(begun).TotalSeconds < 20);
    }

    // Most of a picture's time is the game's own: more pixels cost less than their number says.
    [Fact]
    public void Gets_sharp_again_where_only_the_waiting_would_grow()
    {
        using var game = Headless.Start();
        Frames(20, () => Sharpness.Scale < 0.65f);
        for (int i = 0; i < 1000; i++) Sharpness.Note(10, 16, picture: 18, own: 8);
        Assert.Equal(1, Sharpness.Scale);
    }

    // 60 pictures a second fit as long as the width is at most four fifths.
    [Fact]
    public void Finds_the_size_that_fits_and_stays_there()
    {
        using var game = Headless.Start();
        int changes = 0;
        for (int i = 0; i < 20000; i++)
        {
            float before = Sharpness.Scale;
            Sharpness.Note(before > 0.85f ? 18 : 8, 16);
            if (i > 2000 && Sharpness.Scale != before) changes++;
        }
        Assert.InRange(Sharpness.Scale, 0.75f, 0.95f);
        Assert.InRange(changes, 0, 12);                          // two for each trial, in five minutes
    }

    [Fact]
    public void Does_not_try_what_cannot_fit()
    {
        using var game = Headless.Start();
        Frames(20, () => Sharpness.Scale < 0.65f);
        Frames(5, () => false, picture: 28);                     // of the 32 that two pictures in the making leave each
        Assert.Equal(0.6f, Sharpness.Scale);
    }

    [Theory]
    [InlineData(15, true)]                                       // two late frames in a window, again and again
    [InlineData(120, false)]                                     // one in two seconds is no matter of pixels
    public void Hears_of_late_frames_that_come_again_and_again(int each, bool isLess)
    {
        using var game = Headless.Start();
        for (int i = 1; i <= 600; i++) Sharpness.Note(i % each == 0 ? 22 : 11, 16);
        Assert.Equal(isLess, Sharpness.Scale < 1);
    }

    // Other programs want a core now and then. That must not keep a picture coarse for ever which has time for more.
    [Fact]
    public void Gets_sharp_again_though_some_frames_always_hitch()
    {
        using var game = Headless.Start();
        Frames(30, () => Sharpness.Scale < 0.65f);
        for (int i = 0; i < 3000; i++) Sharpness.Note(i % 8 == 0 ? 15 : 9, 16, picture: i % 8 == 0 ? 24 : 12, own: 7);
        Assert.Equal(1, Sharpness.Scale);
    }
}
