using System.Collections;
using System.Globalization;
using Velmora.Analytics;
using VelMora.Extensions;
using Vorel.Audio;
using Vorel.Flow;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>A horse that may still be locked: it waits at its door, with its price beside it.</summary>
public class LockableCarouselScrollDataItem : CarouselScrollDataItem
{
    public const float FADE_IN_TIME = 1.6f;
    public const string EMBER_PRICE = "EmberPurchaseAmount_{0}", PARAM_CHARACTER = "CHARACTER_ID", PARAM_PRICE = "EMBER_STORE";

    [Stored] public float PRICE_FADE_TIME = 0.3f;
    [Stored] public Node? m_LockVisual, m_EmberPriceObject;
    [Stored] public AdjustToCenter? m_AdjustVisuals;
    [Stored] public Particles? m_ParticlesOnUnlock;
    [Stored] public Sound? m_UnlockSFX;
    [Stored] public UnlockSequence? m_UnlockSequence;
    Renderer[] m_EmberPriceRenderers = [];
    bool m_IsCentered, m_IsUnlocking;
    Coroutine? celebration;

    public int EmberCost { get; private set; }
    public bool IsCentered => m_IsCentered;
    public bool IsLocked => StoreExtensions.IsItemLocked(m_CharacterId);
    protected override bool IsChosen => base.IsChosen || IsCentered;

    public override void Initialize(int index)
    {
        base.Initialize(index);
        if (m_EmberPriceObject != null) m_EmberPriceRenderers = m_EmberPriceObject.FindAll<Renderer>(includeInactive: true);
        UpdateLock();
        if (IsUnlockPending) PrepareUnlocking();
    }

    public void UpdateLock()
    {
        if (m_IsUnlocking) return;
        if (IsLocked || IsUnlockPending) SetAsLocked();
        else SetAsUnlocked();
    }

    bool IsUnlockPending => PendingMoments.Contains(eMoment.Door, m_CharacterId);

    public virtual void SetAsLocked()
    {
        m_LockVisual?.Active = true;
        if (m_EmberPriceObject == null) return;
        if (StoreExtensions.IsPurchasedWithEmbers(m_CharacterId))
        {
            EmberCost = StoreExtensions.GetEmberCost(m_CharacterId);
            if (m_EmberPriceObject.Find<WorldText>(includeInactive: true) is { } text) text.Text = EmberCost.ToString(CultureInfo.InvariantCulture);
            m_EmberPriceObject.Active = true;
            m_AdjustVisuals?.AdjustVisuals();
        }
        if (m_EmberPriceRenderers is [{ SharedMaterial: { } material }, ..] && material.Tint.A == 0) FadePrice(1);
    }

    // The menu fades the number itself, together with its other texts.
    void FadePrice(float alpha) =>
        this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(m_EmberPriceRenderers, alpha, PRICE_FADE_TIME), true);

    public virtual void SetAsUnlocked() => m_LockVisual?.Active = false;

    public override void MoveForward(bool immediate, bool startNameVo)
    {
        if (IsUnlockPending) return;                                               // the unlocking brings it out of its door
        if (!IsLocked)
        {
            base.MoveForward(immediate, startNameVo);
            return;
        }
        if (startNameVo || !CustomSaveManager.Instance.HasViewedStable) StartNameTimer();
        Behaviour?.PlayChooseMe();
        m_IsCentered = true;
        if (!m_Timer.IsStarted) StartStoryTimer(TIMER_INACTIVITY_TIME_2);          // a returning player has heard its name
    }

    public override void MoveBackward(bool immediate)
    {
        base.MoveBackward(immediate);
        if (IsLocked || m_IsUnlocking) m_IsCentered = false;
    }

    public override void OnStartGameButtonFired()
    {
        if (!IsLocked)
        {
            if (CanPlay) PendingMoments.Remove(eMoment.Door, m_CharacterId);       // a player who rides it has seen it come out
            base.OnStartGameButtonFired();
            return;
        }
        if (!IsCentered || FlowManager.Current?.CurrentView is MainMenuView { IsAtRest: false }) return;
        FlowParameters parameters = new() { [PARAM_CHARACTER] = m_CharacterId };
        if (m_EmberPriceObject is { ActiveInTree: true }) parameters[PARAM_PRICE] = EmberCost;
        if (FlowManager.Instance.CurrentView is MainMenuView menu)
        {
            FadePrice(0);
            menu.GoToStorePage(parameters);
        }
        else FlowManager.Instance.TriggerAction(MainMenuView.GO_TO_STORE_ACTION, parameters);
    }

    /// <summary>Hides the horse, so that nothing gives the surprise away.</summary>
    public void PrepareUnlocking()
    {
        m_IsUnlocking = true;
        m_UnlockSequence?.Prepare(Behaviour);
    }

    public void StartUnlockingSequence(bool isCentered)
    {
        if (celebration is { IsOver: false }) return;
        Telemetry.PurchaseFunnel(ItemID!);
        (m_IsUnlocking, m_IsCentered) = (true, isCentered);
        if (IsUnlockPending && m_UnlockSequence is { Exists: true } sequence && FlowManager.Instance.CurrentView is MainMenuView menu)
            celebration = Run(Celebrate(sequence, menu));
        else Unlock();
    }

    IEnumerator Celebrate(UnlockSequence sequence, MainMenuView menu)
    {
        Coroutine? unlocking = null;
        yield return menu.m_ScrollItemController.Show(eMoment.Door, m_CharacterId, onDone =>
        {
            unlocking?.Stop();                                                             // may still run if the page that covered it was closed at once
            unlocking = Run(PlayUnlocking(sequence, menu, onDone));
        });
        m_IsCentered = true;
        ResetNamePlayed();                                                                 // it already said its name while locked
        OnUnlockingSequenceDone();
    }

    IEnumerator PlayUnlocking(UnlockSequence sequence, MainMenuView menu, Action onDone)
    {
        sequence.Prepare(Behaviour);
        for (var steps = sequence.Play(menu.m_EmberUI?.EmberTransForm?.Position ?? sequence.m_Ring.Position, Behaviour, OnSprung); steps.MoveNext();)
        {
            yield return steps.Current;
            if (!menu.IsOnTop) yield break;
        }
        onDone();

        void OnSprung()
        {
            PlayUnlockEffects();
            menu.Celebrate();
        }
    }

    void PlayUnlockEffects()
    {
        m_ParticlesOnUnlock?.Play();
        if (m_UnlockSFX != null) AudioManager.Instance.PlaySFX(m_UnlockSFX);
    }

    void Unlock()
    {
        if (m_LockVisual == null) OnUnlockingSequenceDone();
        else this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(m_LockVisual.FindAll<Renderer>(includeInactive: true), 0, FADE_IN_TIME,
            OnUnlockingSequenceDone), true);
        PlayUnlockEffects();
        if (!m_IsCentered) return;
        Behaviour?.PlayChooseMe();
        OnTimerInactivityDone();
    }

    public void OnUnlockingSequenceDone()
    {
        m_IsUnlocking = false;
        PendingMoments.Remove(eMoment.Door, m_CharacterId);
        SetAsUnlocked();
        if (!IsCentered) return;
        MoveForward(false, true);
        m_IsCentered = false;
    }
}
