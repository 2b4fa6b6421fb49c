using System.Globalization;
using System.Numerics;
using Engine;
using Vorel.Audio.Voiceovers;

namespace Velmora.App;

/// <summary>Plays by itself: one command a line, places in units of the 1024 x 768 design screen from the top left.</summary>
sealed class Script(string[] lines)
{
    const float Patience = 60, DesignHeight = 768;

    /// <summary>Each step is one frame.</summary>
    public IEnumerator<bool> Run()
    {
        for (int number = 0; number < lines.Length; number++)
        {
            string line = lines[number].Trim();
            if (line.Length == 0 || line[0] == '#') continue;
            var frames = Frames(line, out string? problem);
            while (problem == null && frames != null && Next(frames, out problem)) yield return true;
            if (problem == null) continue;
            Log.Error($"Line {number + 1} of the script, \"{line}\": {problem}");
            Host.Quit();
            yield break;
        }
    }

    // Names that nobody has are noticed only on the way.
    static bool Next(IEnumerator<bool> frames, out string? problem)
    {
        problem = null;
        try { return frames.MoveNext(); }
        catch (InvalidCastException)
        {
            problem = "one of these names is not known";
            return false;
        }
    }

    static IEnumerator<bool>? Frames(string line, out string? problem)
    {
        problem = null;
        string[] w = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        try
        {
            switch (w[0])
            {
                case "until" when w is [_, "view", var key]: return Until(line, () => Views.Shows(key));
                case "go" when w is [_, "STABLE", var horse]: return Views.Visit(horse);
                case "go": return Views.Go(w[1]);
                case "until" when w is [_, "node", ..]:
                    string name = line[(line.IndexOf("node", StringComparison.Ordinal) + 5)..].Trim();
                    return Until(line, () => Node.Named(name) != null);
                case "tap": return Drag(At(w, 1), At(w, 1), 0.05f);
                case "drag": return Drag(At(w, 1), At(w, 3), w.Length > 5 ? Number(w[5]) : 0.3f);
                case "finger":
                    var kind = w[2] switch
                    {
                        "down" => InputKind.FingerDown,
                        "move" => InputKind.FingerMove,
                        "up" => InputKind.FingerUp,
                        _ => throw new FormatException($"a finger does not \"{w[2]}\"")
                    };
                    InputQueue.Add(kind, int.Parse(w[1], CultureInfo.InvariantCulture), At(w, 3));
                    return null;
                case "swipe":
                    var way = w[1] switch
                    {
                        "left" => new Vector2(-1, 0),
                        "right" => new(1, 0),
                        "up" => new(0, 1),
                        "down" => new Vector2(0, -1),
                        _ => throw new FormatException($"\"{w[1]}\" is no direction")
                    };
                    var middle = new Vector2(Host.Width, Host.Height) / 2;
                    float reach = Host.Height * 0.18f;
                    return Drag(middle - way * reach, middle + way * reach, 0.12f);
                case "size": Window.Resize(int.Parse(w[1], CultureInfo.InvariantCulture), int.Parse(w[2], CultureInfo.InvariantCulture)); return Wait(0);
                case "key": return Key(Enum.Parse<Keys>(w[1], true), w.Length > 2 ? Number(w[2]) : 0);
                case "wait": return Wait(Number(w[1]));
                case "ride" when w.Length > 2: return Views.Ride(Say(w[2], Wait(Number(w[1]))));
                case "ride": return Views.Ride(Wait(Number(w[1])));
                case "mount": return Views.Mount(w[1], w.Length > 2 ? w[2] : null, w.Length > 3 ? w[3..] : []);
                case "weather": Views.ChangeWeather(w[1]); return Wait(0);
                case "embers": EmberManager.Instance.SetTotalEmbers(Number(w[1])); return Wait(0);
                case "power": Views.StartPower(); return Wait(0);
                case "flowers": Shortcuts.Flowers(w[1], int.Parse(w[2], CultureInfo.InvariantCulture)); return Wait(0);
                case "trophies": Shortcuts.Trophies(int.Parse(w[1], CultureInfo.InvariantCulture), w.Length > 2); return Wait(0);
                case "end": Shortcuts.EndRide(w[1] == "won"); return Wait(0);
                case "act": Shortcuts.Act(w[1], w.Length > 2 ? w[2] : null); return Wait(0);
                case "set": Views.Set(w[1], string.Join(' ', w[2..])); return Wait(0);
                case "shot": Drawing.Shoot(w[1]); return Wait(0);
                case "print" when w is [_, "frame"]:
                    Console.WriteLine($"frame {Time.Frame}, {Time.Now.ToString("0.00", CultureInfo.InvariantCulture)} s");
                    return Wait(0);
                case "print" when w is [_, "view"]: Console.WriteLine(Views.Now); return Wait(0);
                case "print": Console.WriteLine(line[6..]); return Wait(0);
                case "monkey": return new Monkey().Play(Number(w[1]));
                case "quit": Host.Quit(); return Wait(0);
                default: problem = "this command is not known"; return null;
            }
        }
        catch (Exception error) when (error is FormatException or ArgumentException or IndexOutOfRangeException)
        {
            problem = error.Message;
            return null;
        }
    }

    static float Number(string word) => float.Parse(word, CultureInfo.InvariantCulture);

    // The design screen is 768 high and as wide as the window allows; its middle is the window's.
    static Vector2 At(string[] w, int i)
    {
        float k = Host.Height / DesignHeight;
        return new(Host.Width / 2f + (Number(w[i]) - 512) * k, Host.Height - Number(w[i + 1]) * k);
    }

    static IEnumerator<bool> Until(string line, Func<bool> test)
    {
        double end = Time.RealClock + Patience;
        while (!test())
        {
            if (Time.RealClock > end)
            {
                Log.Error($"\"{line}\" did not happen within {Patience} seconds");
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

    static IEnumerator<bool> Say(string line, IEnumerator<bool> time)
    {
        VoiceoverManager.Instance.Stop();
        VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource(line), null, null);
        while (time.MoveNext()) yield return true;
    }

    static IEnumerator<bool> Drag(Vector2 from, Vector2 to, float seconds)
    {
        InputQueue.Add(InputKind.FingerDown, 0, from);
        yield return true;
        for (double start = Time.RealClock, part = 0; part < 1;)
        {
            part = seconds > 0 ? Math.Min(1, (Time.RealClock - start) / seconds) : 1;
            InputQueue.Add(InputKind.FingerMove, 0, Vector2.Lerp(from, to, (float)part));
            yield return true;
        }
        InputQueue.Add(InputKind.FingerUp, 0, to);
        yield return true;
    }

    static IEnumerator<bool> Key(Keys key, float seconds)
    {
        InputQueue.Add(InputKind.KeyDown, (int)key);
        for (var held = Wait(seconds); held.MoveNext();) yield return true;
        InputQueue.Add(InputKind.KeyUp, (int)key);
        yield return true;
    }
}
