using System.Collections;
using Vorel.Audio;

namespace Velmora;

/// <summary>Plays the unlocking of a horse: its embers fly into the ring, the lock springs open, the door opens, and the horse walks out.</summary>
public class UnlockSequence : Component
{
    const float EmberDelay = 0.08f, EmberTime = 0.55f, SpringTime = 0.5f, DoorTime = 0.7f, WalkOutTime = 1.3f, ArcHeight = 130, LockGravity = 260;
    const float ChimeVolume = 0.4f;                                                        // seven of them overlap, on top of a fanfare

    [Stored] public Node m_Ring = null!, m_Lock = null!, m_Price = null!, m_Glow = null!, m_Doorway = null!, m_Door = null!;
    [Stored] public List<Node> m_Embers = [];
    [Stored] public Vector3 m_InsidePosition, m_DoorOpenAngles;
    [Stored] public List<Sound> m_EmberSFX = [];
    [Stored] public Sound? m_DoorSFX;

    Vector3 lockPosition, lockAngles;

    protected override void OnCreated() => (lockPosition, lockAngles) = (m_Lock.LocalPosition, m_Lock.LocalAngles);

    /// <summary>Hides the horse behind its closed door before anyone can see it.</summary>
    public void Prepare(MainMenuCharacterBehaviour? horse)
    {
        StopCoroutines();
        foreach (var it in (ReadOnlySpan<Node>)[m_Ring, m_Door]) Tween.KillAll(it);
        foreach (var it in m_Embers) it.Active = false;
        ResetLock();
        (m_Doorway.Active, m_Door.LocalAngles) = (true, default);
        m_Price.LocalScale = new(0.01f);
        horse?.Hide(m_InsidePosition);
    }

    public IEnumerator Play(Vector3 emberStart, MainMenuCharacterBehaviour? horse, Action onSprung)
    {
        for (int i = 0; i < m_Embers.Count; i++)
        {
            Run(Fly(m_Embers[i], emberStart, i));
            yield return Wait.Seconds(EmberDelay);
        }
        yield return Wait.Seconds(EmberTime);

        onSprung();
        m_Glow.Active = false;
        Tween.Scale(m_Ring, new(1.5f), SpringTime).With(Ease.OutQuad);
        for (float t = 0; t < 1; t += Time.Delta / SpringTime)
        {
            m_Lock.LocalPosition = lockPosition + new Vector3(46 * t, 120 * t - LockGravity * t * t, 0);
            m_Lock.LocalAngles = lockAngles with { Z = -70 * t };
            m_Lock.LocalScale = new(1.15f - 0.9f * t * t);
            yield return null;
        }
        m_Ring.Active = m_Lock.Active = false;

        AudioManager.Instance.PlaySFX(m_DoorSFX);
        Tween.Rotate(m_Door, m_DoorOpenAngles, DoorTime).With(Ease.InOutQuad);
        yield return Wait.Seconds(DoorTime * 0.7f);
        horse?.WalkOut(m_InsidePosition, WalkOutTime);
        yield return Wait.Seconds(WalkOutTime);
        Run(CloseDoor());
    }

    void ResetLock()
    {
        foreach (var it in (ReadOnlySpan<Node>)[m_Ring, m_Lock, m_Glow]) it.Active = true;
        (m_Lock.LocalPosition, m_Lock.LocalAngles) = (lockPosition, lockAngles);
        m_Ring.LocalScale = m_Lock.LocalScale = Vector3.One;
    }

    IEnumerator Fly(Node ember, Vector3 from, int index)
    {
        from.Z = ember.Position.Z;
        ember.Active = true;
        for (float t = 0; t < 1; t += Time.Delta / EmberTime)
        {
            var to = m_Ring.Position with { Z = from.Z };
            ember.Position = Vector3.Lerp(from, to, t * t) + new Vector3(0, -ArcHeight * MathF.Sin(t * MathF.PI), 0);
            ember.LocalScale = new(1.1f - 0.5f * t);
            yield return null;
        }
        ember.Active = false;
        if (m_EmberSFX.Count > 0) AudioManager.Instance.PlaySFXAtVolume(m_EmberSFX[index % m_EmberSFX.Count], ChimeVolume * AudioManager.Instance.SFXVolume);
        Tween.KillAll(m_Ring);
        m_Ring.LocalScale = Vector3.One;
        Tween.Punch(m_Ring, new(0.14f), 0.25f, scale: true);
    }

    IEnumerator CloseDoor()
    {
        yield return Wait.Seconds(2);
        ResetLock();                                                                       // not visible: its parent is inactive by now
        m_Price.LocalScale = Vector3.One;
        yield return Tween.Rotate(m_Door, default, DoorTime).With(Ease.InOutQuad);
        m_Doorway.Active = false;
    }
}
