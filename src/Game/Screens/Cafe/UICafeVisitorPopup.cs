/*
 * Presents the guests that have come: a door sound, then the portraits one after the other, and
 * the confirm button last. SetData decides which portraits are active and hides the button, so it
 * has to run before OnOpened starts the presentation. Leaving through OnBack acknowledges the
 * guests to the server and runs the caller's callback, once for each SetData.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>The guests that have come since the player was here last: one portrait after the other.</summary>
public sealed class UICafeVisitorPopup : UIBase
{
    public float delayBeforePortrait = 1;
    public float portraitInterval = 0.3f;

    [Bind] public CafeVisitorPortrait[] portraits = [];
    [Bind] public ZorvButton confirmButton = null!;
    [Bind] public Flow grid = null!;

    /// <summary>
    /// Doubles as the sign that the acknowledgement is still due: null before SetData and again
    /// after OnBack.
    /// </summary>
    private Action? closeCallback;

    protected override void OnCreate()
    {
        base.OnCreate();
        confirmButton.onClick.Add(OnBack);
    }

    public void SetData(List<long> ids, Action callback)
    {
        closeCallback = callback;
        // The loop goes over the portraits, not the ids: three ids and five portraits hide the
        // last two, and ids beyond the last portrait aren't shown.
        for (var i = 0; i < portraits.Length; i++)
        {
            portraits[i].SceneObject.SetActive(i < ids.Count);
            if (i < ids.Count)
                portraits[i].CharacterId = ids[i];
        }
        grid.Arrange();
        confirmButton.SceneObject.SetActive(false);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        SoundManager.Instance.PlayUISound("CAFE_DOOR");
        StartRoutine(CoPresent());
    }

    private IEnumerator CoPresent()
    {
        // All portraits are put in the ready pose before the first wait, so none gives its guest
        // away early.
        foreach (var portrait in portraits)
            portrait.PlayReady();
        yield return new WaitSeconds(delayBeforePortrait);
        foreach (var portrait in portraits)
        {
            // Hidden portraits cost no pause. With the default values three guests take 1 + 3 ×
            // 0.3 = 1.9 seconds until the button appears.
            if (!portrait.SceneObject.ActiveSelf)
                continue;
            portrait.PlayOpen();
            yield return new WaitSeconds(portraitInterval);
        }
        confirmButton.SceneObject.SetActive(true);
    }

    /// <summary>However it is closed, the player has seen them.</summary>
    public override void OnBack()
    {
        base.OnBack();
        if (closeCallback is not Action callback)
            return;
        // Cleared before the request and the callback, so a second OnBack, even one from inside
        // the callback, acknowledges nothing twice.
        closeCallback = null;
        NetworkTaskManager.Send<CafeAckNetworkTask>();
        callback();
    }

    public override void Sample()
    {
        SampleCafe.Fill();
        SetData(ZorvAccount.Instance.CafeInfo.GetVisitedCharacters().ConvertAll(static visitor => visitor.UniqueId), static () => { });
    }
}

public sealed class CafeVisitorPortrait : Behaviour
{
    private const string ReadyClip = "UIAni_Cafe_Visitor_Open", OpenClip = "UIAni_Cafe_Visitor_Change";

    [Bind] public UICharacterCard card = null!;
    [Bind] public Label nameLabel = null!;
    [Bind(Optional = true)] public ClipPlayer anim = null!;

    /// <summary>Students of the player's own show how far they are.</summary>
    public long CharacterId
    {
        set
        {
            // The first own student of that kind fills the card; an empty result falls through to
            // the card drawn from the id alone.
            if (ZorvAccount.Instance.CharacterInventory.FindObjectsSameUniqueId(value) is [var own, ..])
                card.SetData(own, false, RewardTag.Default);
            else
                card.SetUI(ParcelType.Character, value, -1, false, RewardTag.Default);
            card.EnableInteraction(false);
            nameLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Character, value);
        }
    }

    /// <summary>The guest isn't to be seen yet.</summary>
    public void PlayReady() => Utility.SampleAnimation(anim, ReadyClip, 0);

    public void PlayOpen() => Utility.PlayAnimation(anim, OpenClip, false);
}
