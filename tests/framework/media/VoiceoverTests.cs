using Engine;
using Vorel.Audio.Voiceovers;
using Vorel.Audio.Voiceovers.Assets;
using static Velmora.Tests.Framework.Media.AudioFixture;

namespace Velmora.Tests.Framework.Media;

public sealed class VoiceoverTests : IDisposable
{
    const int One = 400, Two = 700, Three = 1000;
    readonly AudioFixture fixture = new(Tone("One", One, 1), Tone("Two", Two, 1), Tone("Three", Three, 1), Tone("Short", 1300, 0.2f));
    readonly List<string> events = [];

    public void Dispose() => fixture.Dispose();

    static Voiceover CreateLine(string name, int priority = 0, bool isQueueable = false, bool isForced = false)
    {
        var line = DataAsset.Make<Voiceover>();
        line.Name = name;
        line._priority = (VoiceoverInterruptPriority)priority;
        line._isQueueable = isQueueable;
        line._isForced = isForced;
        return line;
    }

    void Say(VoiceoverResource line, string? name = null)
    {
        name ??= line.Name;
        VoiceoverManager.Instance.Play(line, _ => events.Add(name + " starts"), _ => events.Add(name + " ends"),
            onInterrupt: _ => events.Add(name + " is interrupted"), onIgnore: _ => events.Add(name + " is ignored"));
    }

    [Theory]
    [InlineData(1000, false, false, 0.5f, 1f, "One starts, One is interrupted, One ends, Two starts, Two ends")]
    [InlineData(0, false, false, 1f, 0f, "One starts, Two is ignored, Two starts, Two ends, One ends")]
    [InlineData(-1000, false, true, 0.5f, 1f, "One starts, One is interrupted, One ends, Two starts, Two ends")]
    [InlineData(1000, true, true, 1f, 1f, "One starts, One ends, Two starts, Two ends")]
    public void A_line_is_interrupted_only_by_a_higher_priority_or_a_forced_line(int priority, bool isQueueable, bool isForced, float secondsOfOne,
        float secondsOfTwo, string expectedEvents)
    {
        Say(CreateLine("One"));
        fixture.Game.Seconds(0.5f);
        Say(CreateLine("Two", priority, isQueueable, isForced));
        fixture.Game.Seconds(2.5f);
        Assert.Equal(expectedEvents, string.Join(", ", events));
        Assert.InRange(fixture.SecondsOf(One), secondsOfOne - 0.06f, secondsOfOne + 0.06f);
        Assert.InRange(fixture.SecondsOf(Two), secondsOfTwo - 0.06f, secondsOfTwo + 0.06f);
    }

    [Fact]
    public void A_queued_line_plays_completely_after_an_interruption()
    {
        int emptied = 0;
        VoiceoverManager.Instance.OnQueueEmpty += () => emptied++;
        Say(CreateLine("One"));
        fixture.Game.Seconds(0.2f);
        Say(CreateLine("Two", isQueueable: true));
        fixture.Game.Seconds(0.2f);
        Say(CreateLine("Three", 1000));
        fixture.Game.Seconds(3);
        Assert.InRange(fixture.SecondsOf(Three), 0.95f, 1.05f);
        Assert.InRange(fixture.SecondsOf(Two), 0.95f, 1.05f);
        Assert.Equal("Two ends", events[^1]);
        Assert.Equal(1, emptied);
    }

    [Fact]
    public void Music_ducks_before_a_line_begins_and_returns_after_it()
    {
        const int music = 1900;
        Vorel.Audio.AudioManager.Instance.SetMusicAsLooping(true);
        Vorel.Audio.AudioManager.Instance.PlayMusic(Tone("Wood", music, 0.5f));
        fixture.Game.Seconds(1.5f);
        float requestTime = fixture.Now, initialLevel = fixture.Level(music, requestTime - 0.2f, requestTime), lineStart = requestTime;
        Say(CreateLine("One"));
        Say(CreateLine("Two", isQueueable: true));
        fixture.Game.Seconds(3.5f);

        while (fixture.Level(One, lineStart, lineStart + 0.02f) < 0.05f) lineStart += 0.02f;
        Assert.InRange(lineStart - requestTime, 0.2f, 0.35f);
        Assert.InRange(fixture.Level(music, lineStart, lineStart + 0.1f) / initialLevel, 0, 0.25f);
        Assert.InRange(fixture.SecondsOf(One, requestTime, 0.05f), 0.96f, 1.04f);
        Assert.InRange(fixture.SecondsOf(Two, requestTime, 0.05f), 0.96f, 1.04f);
        Assert.InRange(fixture.Level(music, fixture.Now - 0.1f, fixture.Now) / initialLevel, 0.95f, 1.05f);
    }

    [Fact]
    public void A_line_repeated_while_it_plays_still_reports_its_end()
    {
        Say(CreateLine("One"), "First");
        fixture.Game.Seconds(0.3f);
        Say(CreateLine("One"), "Second");
        fixture.Game.Seconds(0.3f);
        Assert.Equal(["First starts", "Second is ignored", "Second starts", "Second ends"], events);
        fixture.Game.Seconds(0.6f);
        Assert.Equal("First ends", events[^1]);
    }

    [Fact]
    public void A_line_repeated_at_its_very_end_reports_both_ends()
    {
        for (int frames = 6; frames < 22; frames++)
        {
            events.Clear();
            Say(CreateLine("Short"), "First");
            fixture.Game.Frame(frames);
            Say(CreateLine("Short"), "Second");
            fixture.Game.Seconds(1);
            Assert.Equal((1, 1), (events.Count(it => it == "First ends"), events.Count(it => it == "Second ends")));
        }
    }

    [Fact]
    public void A_missing_clip_still_reports_its_end()
    {
        Say(CreateLine("Nowhere"));
        fixture.Game.Frame(2);
        Assert.Equal(["Nowhere is ignored", "Nowhere starts", "Nowhere ends"], events);
    }

    [Fact]
    public void A_line_pauses_without_focus_and_then_plays_to_its_end()
    {
        Headless.Focus(true);
        Say(CreateLine("One"));
        fixture.Game.Seconds(0.5f);
        Headless.Focus(false);
        fixture.Game.Frame(100);
        Headless.Focus(true);
        fixture.Game.Seconds(0.3f);
        Assert.Equal(["One starts"], events);
        fixture.Game.Seconds(0.5f);
        Assert.Equal(["One starts", "One ends"], events);
        Assert.InRange(fixture.SecondsOf(One), 0.96f, 1.08f);

        VoiceoverManager.Instance.Pause();                                                  // paused by the game, not by a loss of focus
        Say(CreateLine("Two"));
        Headless.Focus(false);
        Headless.Focus(true);
        fixture.Game.Seconds(0.5f);
        Assert.Equal(0, fixture.SecondsOf(Two));
    }

    [Theory]
    [InlineData(4, false)]                                                                  // one second of speech, then disabled for five
    [InlineData(7, true)]
    public void A_line_has_a_cooldown(int seconds, bool isHeard)
    {
        var line = CreateLine("One");
        line._disableDuration = 5;
        Say(line);
        fixture.Game.Seconds(seconds);
        Say(line);
        fixture.Game.Seconds(1.5f);
        Assert.InRange(fixture.SecondsOf(One), isHeard ? 1.9f : 0.95f, isHeard ? 2.1f : 1.05f);
    }

    [Fact]
    public void A_line_that_was_not_played_has_no_cooldown()
    {
        var hint = CreateLine("Two");
        hint._disableDuration = 20;
        Say(CreateLine("One"));
        fixture.Game.Seconds(0.3f);
        Say(hint);
        fixture.Game.Seconds(1.5f);
        Assert.Equal(0, fixture.SecondsOf(Two));
        Say(hint);
        fixture.Game.Seconds(1.5f);
        Assert.InRange(fixture.SecondsOf(Two), 0.95f, 1.05f);
    }

    [Fact]
    public void Disabling_voices_stops_the_current_line_at_once()
    {
        Say(CreateLine("One"));
        fixture.Game.Seconds(0.3f);
        VoiceoverManager.Instance.IsEnabled = false;
        fixture.Game.Seconds(1.5f);
        Assert.InRange(fixture.SecondsOf(One), 0.2f, 0.36f);
        Assert.Equal("One ends", events[^1]);
    }

    [Fact]
    public void A_delayed_line_can_be_canceled_and_requested_again()
    {
        var hint = CreateLine("One", -1000);
        hint._delayDuration = 2;
        Say(hint);
        fixture.Game.Seconds(1.5f);
        VoiceoverManager.Instance.CancelDelayed(hint);
        Say(hint);
        fixture.Game.Seconds(1.8f);
        Assert.Equal(0, fixture.SecondsOf(One));
        fixture.Game.Seconds(0.5f);
        Assert.InRange(fixture.SecondsOf(One), 0.2f, 0.35f);
    }

    [Fact]
    public void A_sequence_is_one_line_and_a_random_group_does_not_repeat_itself()
    {
        var sequence = DataAsset.Make<VoiceoverSequence>();
        sequence.Name = "Story";
        sequence._voiceovers = [CreateLine("One"), CreateLine("Two"), CreateLine("Not recorded"), CreateLine("Three")];
        Say(sequence);
        fixture.Game.Seconds(3.3f);
        Assert.Equal("Story starts, Story starts, Story starts, Story ends", string.Join(", ", events));
        foreach (int frequency in new[] { One, Two, Three }) Assert.InRange(fixture.SecondsOf(frequency), 0.93f, 1.05f);

        var group = DataAsset.Make<RandomVoiceover>();
        group.Name = "Praise";
        group._randomMode = RandomVoiceoverMode.PreviousExcluded;
        group._voiceovers = [CreateLine("One"), CreateLine("Two"), CreateLine("Short")];
        string? last = null;
        for (int i = 0; i < 12; i++)
        {
            if (i % 2 == 0) Scenes.LoadNow("Initialization");                      // every ride ends in another scene
            float start = fixture.Now;
            Say(group);
            fixture.Game.Seconds(1.1f);
            string played = fixture.SecondsOf(One, start) > 0.9f ? "One" : fixture.SecondsOf(Two, start) > 0.9f ? "Two"
                : fixture.SecondsOf(1300, start) > 0.15f ? "Short" : "nothing";
            Assert.NotEqual("nothing", played);
            Assert.NotEqual(last, played);
            last = played;
        }
    }

    [Fact]
    public void A_callback_added_too_late_is_called_at_once()
    {
        int ends = 0;
        VoiceoverManager.Instance.AddCallback("One", onEnd: _ => ends++);
        Assert.Equal(1, ends);
        Say(CreateLine("One"));
        fixture.Game.Seconds(0.2f);
        VoiceoverManager.Instance.AddCallback("One", onEnd: _ => ends++);
        Assert.Equal(1, ends);
        fixture.Game.Seconds(1);
        Assert.Equal(2, ends);
    }

    [Fact]
    public void Disabled_voices_report_start_and_end_but_stay_silent()
    {
        VoiceoverManager.Instance.IsEnabled = false;
        Say(CreateLine("One"));
        fixture.Game.Frame(3);
        Assert.Equal(["One starts", "One ends"], events);
        Assert.Equal(0, fixture.SecondsOf(One));
    }
}
