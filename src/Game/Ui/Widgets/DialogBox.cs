using System.Collections;

namespace Zorv.Ui;

/// <summary>A speech balloon.</summary>
public sealed class DialogBox : Behaviour
{
    public DialogType Type;
    [Bind] public Label Text = null!;
    [Bind(Optional = true)] public Sprite? Bg;
    [Bind(Optional = true)] public TweenAlpha? TextTween;
    [Bind(Optional = true)] public TweenAlpha? ImageTween;

    /// <summary>Fades in unless it stands there already.</summary>
    public void Show(string text)
    {
        Text.Text = text;
        if (Bg != null)
            Bg.UpdateAnchors();
        if (!SceneObject.ActiveSelf)
        {
            SceneObject.SetActive(true);
            Begin(ImageTween);
        }
        Begin(TextTween);
    }

    /// <summary>The text goes before the next one comes.</summary>
    public IEnumerator FadeText()
    {
        if (TextTween == null)
            yield break;
        TextTween.PlayReverse();
        yield return new WaitSeconds(TextTween.Duration);
    }

    /// <summary>After the last word text and balloon go together: an empty balloon never stands there.</summary>
    public IEnumerator FadeOut()
    {
        if (TextTween != null)
            TextTween.PlayReverse();
        if (ImageTween == null)
            yield break;
        ImageTween.PlayReverse();
        yield return new WaitSeconds(ImageTween.Duration);
    }

    public void Hide() => SceneObject.SetActive(false);

    private static void Begin(TweenAlpha? tween)
    {
        if (tween == null)
            return;
        tween.PlayForward();
        tween.ResetToBeginning();
    }
}
