using System.Numerics;
using Vorel.Audio.Voiceovers;

namespace Velmora.App;

/// <summary>Plays the game from a script: one command per line. Positions are in units of the 1024 x 768 design screen, from the top left.</summary>
sealed partial class Script(string[] lines)
{
    const float Timeout = 60, DesignHeight = 768;

    /// <summary>Each step takes one frame.</summary>
    public IEnumerator<bool> Run()
    {
        for (int number = 0; number < lines.Length; number++)
        {
            string line = lines[number].Trim();
            if (line.Length == 0 || line[0] == '#') continue;
            var frames = StartCommand(line, out string? problem);
            while (problem == null && frames != null && Next(frames, out problem)) yield return true;
            if (problem == null) continue;
            Log.Error($"Script line {number + 1}, \"{line}\": {problem}");
            Host.Quit();
            yield break;
        }
    }

    // Unknown names show up only while the command runs.
    static bool Next(IEnumerator<bool> frames, out string? problem)
    {
        problem = null;
        try { return frames.MoveNext(); }
        catch (InvalidCastException error)
        {
            problem = error.Message;
            return false;
        }
    }

    static IEnumerator<bool>? StartCommand(string line, out string? problem)
    {
        problem = null;
        string[] w = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var (usage, run) = Array.Find(commands, it => it.usage.Split(' ')[0] == w[0]);
        try
        {
            if (run != null) return run(w);
            problem = "unknown command, see --help";
        }
        catch (IndexOutOfRangeException) { problem = "missing argument, usage: " + usage; }
        catch (Exception error) when (error is FormatException or ArgumentException) { problem = error.Message; }
        return null;
    }

    static float ParseFloat(string word) => float.Parse(word, CultureInfo.InvariantCulture);

    // The design screen is 768 units high and as wide as the window allows, with the same center. Portrait windows letterbox it.
    static Vector2 ParsePoint(string[] w, int i)
    {
        float scale = Host.ViewportHeight / DesignHeight;
        return new(Host.Width / 2f + (ParseFloat(w[i]) - 512) * scale, Host.Height / 2f + (DesignHeight / 2 - ParseFloat(w[i + 1])) * scale);
    }

    static IEnumerator<bool> Until(string line, Func<bool> condition)
    {
        double end = Time.RealClock + Timeout;
        while (!condition())
        {
            if (Time.RealClock > end)
            {
                Log.Error($"\"{line}\" timed out after {Timeout} seconds");
                Host.Quit();
                yield break;
            }
            yield return true;
        }
    }

    static IEnumerator<bool> Wait(float seconds)
    {
        double end = Time.Clock + seconds;
        do yield return true;
        while (Time.Clock < end - 1e-6);
    }

    static IEnumerator<bool> Say(string line, IEnumerator<bool> frames)
    {
        VoiceoverManager.Instance.Stop();
        VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource(line), null, null);
        while (frames.MoveNext()) yield return true;
    }

    static IEnumerator<bool> Drag(Vector2 from, Vector2 to, float seconds)
    {
        InputQueue.Add(InputKind.FingerDown, 0, from);
        yield return true;
        for (double start = Time.RealClock, progress = 0; progress < 1;)
        {
            progress = seconds > 0 ? Math.Min(1, (Time.RealClock - start) / seconds) : 1;
            InputQueue.Add(InputKind.FingerMove, 0, Vector2.Lerp(from, to, (float)progress));
            yield return true;
        }
        InputQueue.Add(InputKind.FingerUp, 0, to);
        yield return true;
    }

    static IEnumerator<bool> Key(Keys key, float seconds)
    {
        InputQueue.Add(InputKind.KeyDown, (int)key);
        for (var wait = Wait(seconds); wait.MoveNext();) yield return true;
        InputQueue.Add(InputKind.KeyUp, (int)key);
        yield return true;
    }
}
