namespace Velmora.Stage;

/// <summary>A gait is a table. Duty: share of the cycle on the ground. Stride: length of a step. Lift: how high the hooves fly. Reach: how far the swing
/// goes beyond the step.
/// Bob, Rock: the body up and down, and like a rocking horse. Nod: the head's answer. Ahead: the neck stretched forward. Hz: cycles a second.
/// Stride x Hz / Duty is the speed of a hoof on the ground: that of the way at each gait's neutral speed (3, 6, 12), or hooves would slide.
/// A gallop's stride lasts as long as one hears it, at any speed: who grows faster reaches further. From 15 on the game plays all clips 1.25 times as
/// fast, so those made for 15 (Swift) and 28 (Race) are slower by as much. What legs and hoofbeats still differ by, the horse makes up as it runs.
/// Phase: when each leg begins (fore left, fore right, hind left, hind right). Beats: bobs in one cycle.</summary>
public sealed record Gait(float Duty, float Stride, float Lift, float Reach, float Bob, float Rock, float Nod, float Ahead, float Hz, int Beats, float[] Phase)
{
    const float Heard = 1 / PlayerSFXController.StrideTime, Slower = Heard / InGameCharacterBehaviour.MAX_ANIMATOR_SPEED;

    public static readonly Gait
        Stand = new(1, 0, 0, 0, 0.006f, 0.004f, 0.03f, 0, 0.25f, 2, [0, 0, 0, 0]),
        Step = new(0.55f, 0, 0.11f, 0, 0.014f, 0.010f, 0.03f, 0, 1.9f, 2, [0.25f, 0.75f, 0, 0.5f]),
        Walk = new(0.54f, 0.92f, 0.15f, 0.03f, 0.014f, 0.012f, 0.05f, 0, 1.75f, 2, [0.25f, 0.75f, 0, 0.5f]),
        Trot = new(0.30f, 0.94f, 0.24f, 0.06f, 0.05f, 0.015f, 0.03f, 0.02f, 1.9f, 2, [0.5f, 0, 0, 0.5f]),
        Gallop = new(0.155f, 0.98f, 0.34f, 0.24f, 0.085f, 0.13f, 0.13f, 0.20f, Heard, 1, [0.40f, 0.53f, 0, 0.12f]),
        Swift = Gallop with { Duty = 0.124f, Hz = Slower },
        Race = new(0.079f, 1.16f, 0.36f, 0.34f, 0.07f, 0.12f, 0.11f, 0.38f, Slower, 1, [0.41f, 0.55f, 0, 0.13f]);
}
