// Hands that stay in place: taps, a shake, a long press.

namespace Velmora;

public class TapHint : HandHint
{
    [Stored] public int m_NumberOfTaps = 1;
    int m_TapCount;

    public override void StopHint()
    {
        base.StopHint();
        m_TapCount = 0;
    }

    public override void Hint()
    {
        base.Hint();
        m_HandHint.Active = true;
        m_Animation?.SetTime(ANIM_NAME_CLICK, 0);
        StartTimer(m_Animation?.LengthOf(ANIM_NAME_CLICK) ?? m_TimerTime, OnHintDone);
        if (m_TapCount % m_NumberOfTaps == 0) OnHintStarted();
    }

    public override void OnHintDone()
    {
        if (++m_TapCount < m_NumberOfTaps)
        {
            Hint();
            return;
        }
        m_TapCount = 0;
        m_HandHint.Active = false;
        if (m_IsLooping) LoopHint();
        else StopHint();
        base.OnHintDone();
    }
}

/// <summary>Moves to fixed positions left and right of the center, wherever its parent is.</summary>
public class ShakeHint : HandHint
{
    [Stored] public float m_ShakeSpeed = 1000, m_ShakeDistance = 200;
    [Stored] public int m_TotalShakes = 3;
    int m_CurrentNumShakes;

    public override void StartHint() => Begin();

    public override void StopHint()
    {
        m_CurrentNumShakes = 0;
        base.StopHint();
    }

    public override void Hint()
    {
        base.Hint();
        m_CurrentNumShakes = 0;
        m_HandHint.LocalPosition = default;
        m_HandHint.Active = true;
        Press();
        StartTimer(m_TimerTime, OnHintStarted);
    }

    public override void OnHintStarted()
    {
        if (m_CurrentNumShakes % m_TotalShakes == 0) m_OnStart?.Invoke();
        PlayTrail();
        int shake = m_CurrentNumShakes++;
        float x = (shake % 2 == 0 ? 1 : -1) * m_ShakeDistance * (shake == 0 ? 0.5f : 1);
        var position = m_HandHint.Position;
        Tween.Move(m_HandHint, position with { X = x }, MathF.Abs(x - position.X) / m_ShakeSpeed).With(Ease.Linear).OnComplete(OnHintDone);
    }

    public override void OnHintDone()
    {
        if (m_CurrentNumShakes < m_TotalShakes)
        {
            OnHintStarted();
            return;
        }
        Release();
        StartTimer(m_TimerTime, LoopHint);
        StopTrail();
    }

    public override void LoopHint()
    {
        m_HandHint.Active = false;
        m_HandHint.LocalPosition = default;
        base.OnHintDone();
        if (m_IsLooping) base.LoopHint();
        else StopHint();
    }
}

public class ClickHoldHint : HandHint
{
    [Stored] public bool m_UseTimer = true, m_HideOnStop;
    [Stored] public float m_HoldTime = 2;

    public override void StopHint()
    {
        if (m_UseTimer)
        {
            base.OnHintDone();
            base.StopHint();
        }
        else if (m_IsPlaying)
        {
            ResetTimer();
            m_HandHint.Active = true;
            Release();
            if (m_HideOnStop) StartTimer(m_TimerTime, HideHint);
            m_IsPlaying = false;
        }
    }

    public override void Hint()
    {
        Press();
        if (m_UseTimer) StartTimer(m_HoldTime, OnHintDone);
    }

    public override void OnHintDone()
    {
        Release();
        StartTimer(m_TimerTime, m_IsLooping ? LoopHint : StopHint);
    }

    public virtual void HideHint()
    {
        base.OnHintDone();
        m_HandHint.Active = false;
    }
}
