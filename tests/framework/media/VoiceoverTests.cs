using Engine;
using Vorel.Audio.Voiceovers;
using Vorel.Audio.Voiceovers.Assets;
using static Velmora.Tests.Framework.Media.Ears;

namespace Velmora.Tests.Framework.Media;

public sealed class VoiceoverTests : IDisposable
{
    const int One = 400, Two = 700, Three = 1000;
    readonly Ears ears = new(Tone("One", One, 1), Tone("Two", Two, 1), Tone("Three", Three, 1), Tone("Short", 1300, 0.2f));
    readonly List<string> told = [];

    public void Dispose() => ears.Dispose();

    static Voiceover Line(string name, int priority = 0, bool isQueueable = false, bool isForced = false)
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
        VoiceoverManager.Instance.Play(line, _ => told.Add(name + " starts"), _ => told.Add(name + " ends"),
            onInterrupt: _ => told.Add(name + " is interrupted"), onIgnore: _ => told.Add(name + " is ignored"));
    }

    [Theory]
    [InlineData(1000, false, false, 0.5f, 1f, "One starts, One is interrupted, One ends, Two starts, Two ends")]
    [InlineData(0, false, false, 1f, 0f, "One starts, Two is ignored, Two starts, Two ends, One ends")]
    [InlineData(-1000, false, true, 0.5f, 1f, "One starts, One is interrupted, One ends, Two starts, Two ends")]
    [InlineData(1000, true, true, 1f, 1f, "One starts, One ends, Two starts, Two ends")]
    public void A_voice_stops_only_for_a_better_one(int priority, bool isQueueable, bool isForced, float first, float second, string story)
    {
        Say(Line("One"));
        ears.Game.Seconds(0.5f);
        Say(Line("Two", priority, isQueueable, isForced));
        ears.Game.Seconds(2.5f);
        Assert.Equal(story, string.Join(", ", told));
        Assert.InRange(ears.Heard(One), first - 0.06f, first + 0.06f);
        Assert.InRange(ears.Heard(Two), second - 0.06f, second + 0.06f);
    }

    [Fact]
    public void Who_waits_in_the_queue_is_heard_whole_after_an_interruption()
    {
        int emptied = 0;
        VoiceoverManager.Instance.OnQueueEmpty += () => emptied++;
        Say(Line("One"));
        ears.Game.Seconds(0.2f);
        Say(Line("Two", isQueueable: true));
        ears.Game.Seconds(0.2f);
        Say(Line("Three", 1000));
        ears.Game.Seconds(3);
        Assert.InRange(ears.Heard(Three), 0.95f, 1.05f);
        Assert.InRange(ears.Heard(Two), 0.95f, 1.05f);
        Assert.Equal("Two ends", told[^1]);
        Assert.Equal(1, emptied);
    }

    [Fact]
    public void Music_makes_room_before_a_line_begins_and_cuts_nothing_off_its_end()
    {
        const int music = 1900;
        Vorel.Audio.AudioManager.Instance.SetMusicAsLooping(true);
        Vorel.Audio.AudioManager.Instance.PlayMusic(Tone("Wood", music, 0.5f));
        ears.Game.Seconds(1.5f);
        float asked = ears.Now, before = ears.Level(music, asked - 0.2f, asked), begin = asked;
        Say(Line("One"));
        Say(Line("Two", isQueueable: true));
        ears.Game.Seconds(3.5f);

        while (ears.Level(One, begin, begin + 0.02f) < 0.05f) begin += 0.02f;
        Assert.InRange(begin - asked, 0.2f, 0.35f);
        Assert.InRange(ears.Level(music, begin, begin + 0.1f) / before, 0, 0.25f);
        Assert.InRange(ears.Heard(One, asked, 0.05f), 0.96f, 1.04f);
        Assert.InRange(ears.Heard(Two, asked, 0.05f), 0.96f, 1.04f);
        Assert.InRange(ears.Level(music, ears.Now - 0.1f, ears.Now) / before, 0.95f, 1.05f);
    }

    [Fact]
    public void A_line_asked_for_again_while_it_speaks_still_reports_its_end()
    {
        Say(Line("One"), "First");
        ears.Game.Seconds(0.3f);
        Say(Line("One"), "Second");
        ears.Game.Seconds(0.3f);
        Assert.Equal(["First starts", "Second is ignored", "Second starts", "Second ends"], told);
        ears.Game.Seconds(0.6f);
        Assert.Equal("First ends", told[^1]);
    }

    [Fact]
    public void A_line_asked_for_again_at_its_very_end_reports_both_ends()
    {
        for (int frames = 6; frames < 22; frames++)
        {
            told.Clear();
            Say(Line("Short"), "First");
            ears.Game.Frame(frames);
            Say(Line("Short"), "Second");
            ears.Game.Seconds(1);
            Assert.Equal((1, 1), (told.Count(it => it == "First ends"), told.Count(it => it == "Second ends")));
        }
    }

    [Fact]
    public void A_missing_clip_keeps_nobody_waiting()
    {
        Say(Line("Nowhere"));
        ears.Game.Frame(2);
        Assert.Equal(["Nowhere is ignored", "Nowhere starts", "Nowhere ends"], told);
    }

    [Fact]
    public void A_line_stands_still_with_the_focus_and_is_heard_to_its_end()
    {
        Headless.Focus(true);
        Say(Line("One"));
        ears.Game.Seconds(0.5f);
        Headless.Focus(false);
        ears.Game.Frame(100);
        Headless.Focus(true);
        ears.Game.Seconds(0.3f);
        Assert.Equal(["One starts"], told);
        ears.Game.Seconds(0.5f);
        Assert.Equal(["One starts", "One ends"], told);
        Assert.InRange(ears.Heard(One), 0.96f, 1.08f);

        VoiceoverManager.Instance.Pause();                                                  // held by the game: the focus does not end that
        Say(Line("Two"));
        Headless.Focus(false);
        Headless.Focus(true);
        ears.Game.Seconds(0.5f);
        Assert.Equal(0, ears.Heard(Two));
    }

    [Theory]
    [InlineData(4, false)]                                                                  // a second of speech, five of rest
    [InlineData(7, true)]
    public void A_line_rests_for_a_while(int seconds, bool isHeard)
    {
        var line = Line("One");
        line._disableDuration = 5;
        Say(line);
        ears.Game.Seconds(seconds);
        Say(line);
        ears.Game.Seconds(1.5f);
        Assert.InRange(ears.Heard(One), isHeard ? 1.9f : 0.95f, isHeard ? 2.1f : 1.05f);
    }

    [Fact]
    public void A_line_that_nobody_heard_does_not_rest()
    {
        var hint = Line("Two");
        hint._disableDuration = 20;
        Say(Line("One"));
        ears.Game.Seconds(0.3f);
        Say(hint);
        ears.Game.Seconds(1.5f);
        Assert.Equal(0, ears.Heard(Two));
        Say(hint);
        ears.Game.Seconds(1.5f);
        Assert.InRange(ears.Heard(Two), 0.95f, 1.05f);
    }

    [Fact]
    public void Voices_switched_off_stop_at_once()
    {
        Say(Line("One"));
        ears.Game.Seconds(0.3f);
        VoiceoverManager.Instance.IsEnabled = false;
        ears.Game.Seconds(1.5f);
        Assert.InRange(ears.Heard(One), 0.2f, 0.36f);
        Assert.Equal("One ends", told[^1]);
    }

    [Fact]
    public void A_hint_can_be_taken_back_while_it_waits_for_an_idle_child()
    {
        var hint = Line("One", -1000);
        hint._delayDuration = 2;
        Say(hint);
        ears.Game.Seconds(1.5f);
        VoiceoverManager.Instance.CancelDelayed(hint);
        Say(hint);
        ears.Game.Seconds(1.8f);
        Assert.Equal(0, ears.Heard(One));
        ears.Game.Seconds(0.5f);
        Assert.InRange(ears.Heard(One), 0.2f, 0.35f);
    }

    [Fact]
    public void A_sequence_is_one_line_and_a_random_group_does_not_repeat_itself()
    {
        var sequence = DataAsset.Make<VoiceoverSequence>();
        sequence.Name = "Story";
        sequence._voiceovers = [Line("One"), Line("Two"), Line("Not recorded"), Line("Three")];
        Say(sequence);
        ears.Game.Seconds(3.3f);
        Assert.Equal("Story starts, Story starts, Story starts, Story ends", string.Join(", ", told));
        foreach (int pitch in new[] { One, Two, Three }) Assert.InRange(ears.Heard(pitch), 0.93f, 1.05f);

        var group = DataAsset.Make<RandomVoiceover>();
        group.Name = "Praise";
        group._randomMode = RandomVoiceoverMode.PreviousExcluded;
        group._voiceovers = [Line("One"), Line("Two"), Line("Short")];
        string? last = null;
        for (int i = 0; i < 12; i++)
        {
            if (i % 2 == 0) Scenes.LoadNow("Initialization");                      // every ride ends in another place
            float start = ears.Now;
            Say(group);
            ears.Game.Seconds(1.1f);
            string now = ears.Heard(One, start) > 0.9f ? "One" : ears.Heard(Two, start) > 0.9f ? "Two" : ears.Heard(1300, start) > 0.15f ? "Short" : "nothing";
            Assert.NotEqual("nothing", now);
            Assert.NotEqual(last, now);
            last = now;
        }
    }

    [Fact]
    public void A_callback_added_too_late_comes_at_once()
    {
        int ends = 0;
        VoiceoverManager.Instance.AddCallback("One", onEnd: _ => ends++);
        Assert.Equal(1, ends);
        Say(Line("One"));
        ears.Game.Seconds(0.2f);
        VoiceoverManager.Instance.AddCallback("One", onEnd: _ => ends++);
        Assert.Equal(1, ends);
        ears.Game.Seconds(1);
        Assert.Equal(2, ends);
    }

    [Fact]
    public void Switched_off_voices_report_everything_and_say_nothing()
    {
        VoiceoverManager.Instance.IsEnabled = false;
        Say(Line("One"));
        ears.Game.Frame(3);
        Assert.Equal(["One starts", "One ends"], told);
        Assert.Equal(0, ears.Heard(One));
    }
}
