namespace Velmora.Tests.Engine;

/// Fewer pixels while frames take too long, and more again when there is time.
public class SharpnessTests
{
    static int Frames(double took, Func<bool> until)
    {
        int frames = 0;
        for (; frames < 20000 && !until(); frames++) Sharpness.Note(took, 16);
        return frames;
    }

    [Fact]
    public void Follows_the_time_that_frames_take()
    {
        using var game = Headless.Start();
        Frames(12, () => false);
        Assert.Equal(1, Sharpness.Scale);
        Assert.InRange(Frames(20, () => Sharpness.Scale < 0.65f), 1, 200);
        Frames(20, () => false);
        Assert.Equal(0.6f, Sharpness.Scale);                     // never below
        int first = Frames(5, () => Sharpness.Scale > 0.65f);
        Frames(20, () => Sharpness.Scale < 0.65f);
        Assert.True(Frames(5, () => Sharpness.Scale > 0.65f) > first * 1.5f, "a rise that failed makes the next one wait longer");
        Frames(5, () => Sharpness.Scale >= 1);
        Assert.Equal(1, Sharpness.Scale);
    }
}
