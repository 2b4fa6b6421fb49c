using Vorel.Cameras;
using Vorel.Flow;
using Vorel.TouchInput;

namespace Vorel.UI.Components;

/// <summary>The hand of those who play with keys: it touches things, and carries what is to be moved until the next press.</summary>
public partial class KeyFocus
{
    const int Finger = 9;                                           // no real one has this number
    const float Speed = 0.85f, Edge = 0.03f;                        // heights of the picture in a second; what keeps it inside

    KeyThing? held;
    Vector2 hand;

    /// <summary>Arrows and stick move what is held.</summary>
    public bool IsCarrying => held is { IsCarried: true };

    // What was asked for by key goes straight into the hand. Who has used a finger so far will begin there.
    void TakeWhatCame(View view)
    {
        if (KeyThing.Newest is not { } thing) return;
        KeyThing.Newest = null;
        if (!thing.Exists || !CanPress(thing, view)) return;
        if (!usesKeys)
        {
            Remember(thing);
            return;
        }
        PutDown();
        Step(view, thing);
        if (thing.IsCarried) Touch(thing);
        else surprised = Walking.Surprise;
    }

    void Touch(KeyThing thing)
    {
        PutDown();
        if (CameraManager.Instance.GUICamera is not { } eye) return;
        var place = eye.ToScreen(thing.Node.Position);
        hand = new(place.X, place.Y);
        held = thing;
        if (!thing.IsCarried) (surprised, hasty) = (Walking.Surprise, Haste);
        Feel(Phase.Began, default);
    }

    void Carry()
    {
        if (!TouchManager.Instance.Holds(Finger))                   // it was eaten, or the work is done
        {
            held = null;
            return;
        }
        foreach (var key in Walking.Presses)
            if (Input.WentDown(key))
            {
                PutDown();
                return;
            }
        var way = Vector2.Zero;
        foreach (var (step, key) in Walking.Steps)
            if (Input.IsDown(key)) way += step;
        if (way.Same(Vector2.Zero)) return;
        if (CameraManager.Instance.GUICamera is not { Pixels: var seen }) return;
        float edge = Edge * seen.Height;
        var to = Vector2.Clamp(hand + way.Unit() * Speed * seen.Height * Time.RealDelta,
            new(seen.X + edge, seen.Y + edge), new(seen.X + seen.Width - edge, seen.Y + seen.Height - edge));
        (var moved, hand) = (to - hand, to);
        Feel(Phase.Moved, moved);
    }

    void PutDown()
    {
        if (held is null) return;
        held = null;
        Feel(Phase.Ended, default);
    }

    void Feel(Phase phase, Vector2 moved) =>
        TouchManager.Current?.Feel(new() { FingerId = Finger, Position = hand, DeltaPosition = moved, DeltaTime = Time.RealDelta,
            TapCount = 1, Phase = phase }, held?.Node);
}
