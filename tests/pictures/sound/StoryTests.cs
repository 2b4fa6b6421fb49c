using Engine;
using Velmora.Stage;

namespace Velmora.Tests.Pictures;

public class StoryTests
{
    [Theory]
    [InlineData("en"), InlineData("de"), InlineData("es"), InlineData("fr")]
    public void The_opening_video_lets_the_narrator_finish(string language)
    {
        using var game = Headless.Start();
        for (int i = 0; i < IntroVideo.Lines.Length; i++)
        {
            var (line, start) = IntroVideo.Lines[i];
            float next = i + 1 < IntroVideo.Lines.Length ? IntroVideo.Lines[i + 1].start : IntroVideo.Length;
            Assert.InRange(start + Resources.Load<Sound>($"Audio/VO/{language}/{line}")!.Length, start + 0.5f, next - 0.5f);
        }
    }
}
