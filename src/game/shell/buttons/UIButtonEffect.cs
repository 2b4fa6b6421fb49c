using Vorel.Patterns.Observer;
using Vorel.UI.Components;

namespace Velmora;

/// <summary>Base class for effects on an object when the button on its node changes state.</summary>
public class UIButtonEffect : Observer
{
    [Stored] public Node? m_GameObjectToEffect;
    protected UIButton? m_Button;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (Node.Get<UIButton>() is { } button && SubjectsList is { } subjects && !subjects.Contains(button)) subjects.Add(button);
        if (m_GameObjectToEffect == null) m_GameObjectToEffect = Node;
    }

    public override void OnNotify(ISubject subject, object args)
    {
        base.OnNotify(subject, args);
        if (subject is not UIButton button) return;
        m_Button = button;
        if (button.IsDown(subject, args)) OnButtonDown();
        else if (button.IsUp(subject, args)) OnButtonUp();
        else if (button.IsFired(subject, args)) OnButtonFire();
        else if (button.IsCanceled(subject, args)) OnButtonCancel();
    }

    protected virtual void OnButtonDown() { }
    protected virtual void OnButtonUp() { }
    protected virtual void OnButtonFire() { }
    protected virtual void OnButtonCancel() { }
}

public class UIButtonScaleEffect : UIButtonEffect
{
    [Stored] public Vector3 m_DownScale = Vector3.One, m_UpScale = Vector3.One, m_FireScale = Vector3.One;
    Vector3 m_InitialScale;
    bool m_ScaleInitialized;

    protected override void OnButtonDown()
    {
        if (!m_ScaleInitialized) (m_InitialScale, m_ScaleInitialized) = (Node.LocalScale, true);
        Scale(m_DownScale);
    }

    protected override void OnButtonUp() => Scale(m_UpScale);
    protected override void OnButtonFire() => Scale(m_FireScale);
    protected override void OnButtonCancel() => Scale(m_UpScale);

    // Before the first press there is nothing to restore.
    void Scale(Vector3 factor)
    {
        if (m_ScaleInitialized && m_GameObjectToEffect != null) m_GameObjectToEffect.LocalScale = factor * m_InitialScale;
    }
}
