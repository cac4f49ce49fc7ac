/*
 * Shows one hint, a picture with its text, after a defeat. SetData looks up the row and only
 * stores two keys; Co_Loading then waits for the base loading and for the picture before it ends.
 * SetData therefore has to run first, or the screen stays blank.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>A hint after a lost battle, chosen for what was lost.</summary>
public sealed class UITutorialFailure : UIBase
{
    [Bind] public Picture tutorialFailureImage = null!;
    [Bind] public Label tutorialFailureText = null!;

    private string imageAddressKey = "", textKey = "";

    /// <summary>Before the screen loads.</summary>
    public void SetData(TutorialFailureContentType contents, string type)
    {
        // Cleared before the lookup, so that a reused screen without a matching row does not
        // repeat the previous hint.
        imageAddressKey = "";
        textKey = "";
        if (DataManager.Get<TutorialFailureData>()?.SelectImageExcel(contents, type) is TutorialFailureImageExcel row)
        {
            imageAddressKey = (GameSetting.Language == Language.Jp ? row.ImagePathJp : row.ImagePathKr) ?? "";
            textKey = $"TutorialFailure_{row.Id}";
        }
    }

    public override IEnumerator Co_Loading()
    {
        yield return base.Co_Loading();
        yield return CoShow();
    }

    private IEnumerator CoShow()
    {
        tutorialFailureImage.Texture = null;
        tutorialFailureText.Text = "";
        // An empty key stands for no row or no path; the picture and text blanked above then stay
        // blank.
        if (imageAddressKey == "")
            yield break;
        var load = new Answer<Texture?>(done => ResourceService.LoadAsync(imageAddressKey, done));
        yield return load;
        tutorialFailureImage.Texture = load.Value;
        // The text depends on the picture: if loading yields null, neither is shown.
        tutorialFailureText.Text = load.Value == null ? "" : ScreenLooks.Localize(textKey);
    }

    public override void OnClosed()
    {
        tutorialFailureImage.Texture = null;
        base.OnClosed();
    }

    public override void OnAndroidBackButton()
    {
        if (IsAnimationEnd)
            androidBackButtonAction?.Invoke();
    }

    public override void Sample() => SetData(TutorialFailureContentType.Campaign, "");

    public override void SampleOpened() => StartRoutine(CoShow());
}
