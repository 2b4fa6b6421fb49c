using Engine;
using Velmora.Stage;

namespace Velmora.Tests.Pictures;

public class StoryTests
{
    [Theory]
    [InlineData("en"), InlineData("de"), InlineData("es"), InlineData("fr")]
    public void The_opening_film_lets_the_narrator_finish(string language)
    {
        using var game = Headless.Start();
        for (int i = 0; i < IntroFilm.Lines.Length; i++)
        {
            var (line, at) = IntroFilm.Lines[i];
            float next = i + 1 < IntroFilm.Lines.Length ? IntroFilm.Lines[i + 1].at : IntroFilm.Length;
            Assert.InRange(at + Resources.Load<Sound>($"Audio/VO/{language}/{line}")!.Length, at + 0.5f, next - 0.5f);
        }
    }
}
