namespace Velmora.Stage;

/// <summary>Parameters of one gait. Duty: share of the cycle on the ground. Stride: how far a hoof moves back on the ground. Lift: height of the hooves.
/// Reach: how far the swing goes beyond the stride.
/// Bob, Rock: the body moves up and down, and pitches. Nod: the head's response. Ahead: neck stretched forward. Hz: cycles per second.
/// Stride x Hz / Duty is a hoof's speed on the ground; it must match the horse's at the gait's neutral speed (3, 6, 12), or hooves slide.
/// A gallop's cycle lasts as long as its sound at any speed; a faster horse reaches further. From 15 on the game plays all clips 1.25 times as fast,
/// so those for 15 (Swift) and 28 (Race) are slower by that factor. The horse corrects the remaining difference to the hoofbeats at runtime.
/// Phase: start of each leg (fore left, fore right, hind left, hind right). Beats: bobs per cycle.</summary>
public sealed record Gait(float Duty, float Stride, float Lift, float Reach, float Bob, float Rock, float Nod, float Ahead, float Hz, int Beats, float[] Phase)
{
    const float HoofbeatHz = 1 / PlayerSFXController.StrideTime, SlowedHz = HoofbeatHz / InGameCharacterBehaviour.MAX_ANIMATOR_SPEED;

    public static readonly Gait
        Stand = new(1, 0, 0, 0, 0.006f, 0.004f, 0.03f, 0, 0.25f, 2, [0, 0, 0, 0]),
        Step = new(0.55f, 0, 0.11f, 0, 0.014f, 0.010f, 0.03f, 0, 1.9f, 2, [0.25f, 0.75f, 0, 0.5f]),
        Walk = new(0.54f, 0.92f, 0.15f, 0.03f, 0.014f, 0.012f, 0.05f, 0, 1.75f, 2, [0.25f, 0.75f, 0, 0.5f]),
        Trot = new(0.30f, 0.94f, 0.24f, 0.06f, 0.05f, 0.015f, 0.03f, 0.02f, 1.9f, 2, [0.5f, 0, 0, 0.5f]),
        Gallop = new(0.155f, 0.98f, 0.34f, 0.24f, 0.085f, 0.13f, 0.13f, 0.20f, HoofbeatHz, 1, [0.40f, 0.53f, 0, 0.12f]),
        Swift = Gallop with { Duty = 0.124f, Hz = SlowedHz },
        Race = new(0.079f, 1.16f, 0.36f, 0.34f, 0.07f, 0.12f, 0.11f, 0.38f, SlowedHz, 1, [0.41f, 0.55f, 0, 0.13f]);
}
