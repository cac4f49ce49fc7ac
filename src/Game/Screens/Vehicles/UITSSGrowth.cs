/*
 * Carries a vehicle through its two kinds of growth, level and stars. Both panels lean on the
 * character panels they derive from, send their own network task and wait for the answer as a
 * message. After a level the inherited presentation runs. After a star the directing controller,
 * if there is one, moves the model to the effect, plays the clip, brings the model back and calls
 * TSSLevelUpRenewal, which ends the presentation and fills the panel again.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>Raises a vehicle's level.</summary>
public sealed class UITSSGrowth_LevelUpEstimation : UICharacterGrowth_LevelUpEstimation
{
    /// <summary>
    /// Kept so that Renew can fill the panel again with the same vehicle.
    /// </summary>
    private TSSObject? tSSToGrow;

    protected override string Limit => ScreenLooks.Localize("UI_Vehicle_Limit");

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<TSSLevelUpResponseMessage>(TSSHandleLevelUp);
    }

    public override void SetData(AssetObjectBase? tSS)
    {
        // An object that isn't a vehicle becomes null, and the base gets that null too.
        tSSToGrow = tSS as TSSObject;
        base.SetData(tSSToGrow);
    }

    public override void OnClickLevelUp()
    {
        // The cost is checked before the base goes on; if the check says no, this click sends
        // nothing.
        if (IsCanRequestPacket(Cost))
            base.OnClickLevelUp();
    }

    protected override void Request(long serverId, Dictionary<long, long> consumed) =>
        NetworkTaskManager.Send(new TSSExpNetworkTask { TargetCharacterId = serverId, ConsumedItemDBIdAndCount = consumed });

    private void TSSHandleLevelUp(TSSLevelUpResponseMessage answer)
    {
        // A refused request starts no presentation.
        if (answer.Error == WebAPIErrorCode.None)
            StartRoutine(CoPresent());
    }

    protected override void Renew() => SetData(tSSToGrow);
}

/// <summary>Gives a vehicle its next star.</summary>
public sealed class UITSSGrowth_TranscendneceEstimation : UICharacterGrowth_TranscendenceEstimation
{
    private TSSObject? tSSToGrow;

    /// <summary>
    /// Searched at each use, inactive objects included, as the effect may be switched off. Null
    /// where the layout has none, and then the star is presented without it.
    /// </summary>
    private TSSTranscendenceDirectingCotroller? Directing =>
        GetComponentInChildren<TSSTranscendenceDirectingCotroller>(includeInactive: true);

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Hear<TSSTranscendenceResponseMessage>(TSSHandleTranscendence);
    }

    /// <summary>A presentation that was left halfway still has the model.</summary>
    public override void SetData(AssetObjectBase? tSS)
    {
        tSSToGrow = tSS as TSSObject;
        // While a presentation runs the model belongs to the effect, and fetching it now would
        // pull it out of the clip. At other times the call brings back a model that was left
        // there.
        if (!IsPlayDirecting && Directing is TSSTranscendenceDirectingCotroller directing)
            directing.SetOnBackUI();
        base.SetData(tSSToGrow);
    }

    protected override void Request(long serverId) =>
        NetworkTaskManager.Send(new TSSTranscendenceNetworkTask { TargetCharacterId = serverId });

    private void TSSHandleTranscendence(TSSTranscendenceResponseMessage answer)
    {
        // The flag is cleared on failure too, because SetData won't bring the model back while it
        // is set.
        if (answer.Error != WebAPIErrorCode.None || tSSToGrow == null)
        {
            IsPlayDirecting = false;
            return;
        }
        Utility.SetActive(UpGradeEffect, true);
        // With a controller the panel is filled again at the end of its clip, so nothing more is
        // done here. Without one Present takes over at once.
        if (Directing is TSSTranscendenceDirectingCotroller directing)
            directing.SetOffBackUI();
        else
            Present(tSSToGrow);
    }

    public override void OnClickCloseDirecting()
    {
        base.OnClickCloseDirecting();
        TSSLevelUpRenewal();
    }

    public void TSSLevelUpRenewal()
    {
        // Cleared before SetData, which looks at the flag to decide whether the model may come
        // back.
        IsPlayDirecting = false;
        SetData(tSSToGrow);
    }
}

/// <summary>Lends the vehicle's model to the effect of a new star, and puts it back.</summary>
public sealed class TSSTranscendenceDirectingCotroller : Behaviour
{
    [Bind] public SceneObject UI = null!, SetPosUIModel = null!, SetPosEffectMdel = null!;
    [Bind] public ClipPlayer Anim = null!;
    [Bind(Optional = true)] public ZorvButton? CloseEffectDirectingButton;

    protected override void OnCreate()
    {
        if (CloseEffectDirectingButton != null)
            CloseEffectDirectingButton.onClick.Add(OnClickEffectBG);
    }

    public void SetOffBackUI()
    {
        Move(SetPosUIModel, SetPosEffectMdel);
        UI.SetActive(false);
        StartRoutine(CoPresent());
    }

    private IEnumerator CoPresent()
    {
        // The closing button is away until the clip has ended, so a tap can't cut it short.
        // Without a clip it returns at once.
        Utility.SetActive(CloseEffectDirectingButton, false);
        if (Anim.Clip is AnimationClip clip)
            yield return Utility.Play(Anim, clip.Name, false, null);
        Utility.SetActive(CloseEffectDirectingButton, true);
        // With no button nobody could end the presentation, so it ends by itself.
        if (CloseEffectDirectingButton == null)
            OnClickEffectBG();
    }

    public void OnClickEffectBG()
    {
        // The model goes home before the panel is filled again. That filling calls SetOnBackUI
        // once more, which then finds no model at the effect and moves nothing.
        SetOnBackUI();
        GetComponentInParent<UITSSGrowth_TranscendneceEstimation>()?.TSSLevelUpRenewal();
        Utility.SetActive(CloseEffectDirectingButton, false);
    }

    public void SetOnBackUI()
    {
        UI.SetActive(true);
        Move(SetPosEffectMdel, SetPosUIModel);
    }

    /// <summary>A model that hasn't arrived yet stays where it will.</summary>
    private static void Move(SceneObject from, SceneObject to)
    {
        if (from.Transform.ChildCount == 0)
            return;
        var model = from.Transform.GetChild(0);
        // The model takes on the new parent's space, and the lines below clear its own offset,
        // turn and scale, so it stands exactly where the new place is.
        model.SetParent(to.Transform, false);
        model.LocalPosition = Vector3.Zero;
        model.LocalRotation = Quaternion.Identity;
        model.LocalScale = Vector3.One;
        if (model.SceneObject.GetComponentInChildren<Animator>() is Animator animator)
            animator.Play("Idle");
    }
}
