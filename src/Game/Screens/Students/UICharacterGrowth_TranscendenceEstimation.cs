/*
 * Shows what a student's next star would bring and cost, requests it and presents it. SetData
 * raises the star on a copy of the student, compares the two, and lets RecipeLoad and ShowFavor
 * fill in the skill, the materials, the price and the favor limit. A click sets IsPlayDirecting
 * and sends the request; a refusal clears the flag, while a good answer goes through Present to
 * CoPresent, which clears it after the effect. Present names the skill that the last RecipeLoad
 * found. Closing the presentation hides the effect and renews the detail screen.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>Gives a student her next star, for memories and gold.</summary>
public class UICharacterGrowth_TranscendenceEstimation : UICharacterGrowth_EstimationBase
{
    [Bind(Optional = true)] public UISkillInfo? SkillInfo;
    [Bind(Optional = true)] public List<SceneObject> StarList = [], StarEffectNormalList = [], StarAccentEffectList = [];
    [Bind(Optional = true)]
    public SceneObject? MaxGradeOn, MaxGradeOff, SkillWindow, SkillWindowEmpty, HasOpenSkillName,
        EmptyOpenSkillName, FavorStat, EmptyMark;
    [Bind(Optional = true)] public Label? OpenSkillName, CurrentFavorStatValue, VirtualFavorStatValue;
    [Bind] public SkillLevelUpIngredient[] MaterialList = [];
    [Bind(Optional = true)] public ZorvButton? CloseEffectDirectingButton;

    /// <summary>The student thanks for her star while it is shown.</summary>
    [Bind(Optional = true)] public ChatDialog? thanks;

    private VoicePlayInfo? voicePlayInfo;
    /// <summary>
    /// Set by RecipeLoad and read by Present, so both agree on whether the star opens a skill.
    /// </summary>
    private bool isEmptyOpenSkill = true;

    /// <summary>A request or its presentation is under way.</summary>
    public bool IsPlayDirecting { get; protected set; }

    protected override void OnCreate()
    {
        if (UpGradeButton != null)
            UpGradeButton.onClick.Add(OnClickTranscendence);
        if (CloseEffectDirectingButton != null)
            CloseEffectDirectingButton.onClick.Add(OnClickCloseDirecting);
        this.Hear<CharacterTranscendenceResponseMessage>(HandleTranscendence);
    }

    protected override void OnDisable()
    {
        // A flag left set would make OnClickTranscendence ignore taps when the panel is shown
        // again.
        IsPlayDirecting = false;
        Utility.SetActive(UpGradeEffect, false);
    }

    public override void SetData(AssetObjectBase? asset)
    {
        if (asset is not CharacterObject character)
            return;
        Begin(character);
        // Data may be set again while the star is being presented, and must not switch its effect
        // off.
        if (!IsPlayDirecting)
            Utility.SetActive(UpGradeEffect, false);
        voicePlayInfo = null;
        // Vehicles have no voice.
        if (character is not TSSObject)
            AudioService.CreateCommonVoicePlayInfo(VoiceEvent.CharacterTranscendence, character.UniqueId, found => voicePlayInfo = found);
        // Begin has just made the copy, so it can't be null here.
        var estimate = virtualCharacterObj!;
        if (!character.IsMaxGrade)
            estimate.StarGrade = character.StarGrade + 1;
        virtualCharacterInfo.SetGrowthData(estimate);
        virtualCharacterInfo.CompareStatValue(characterInfo);
        // Nothing comes after the last star.
        virtualCharacterInfo.SceneObject.SetActive(!character.IsMaxGrade);
        RecipeLoad(character);
        // At the highest star both values are the same, so ShowFavor shows the empty mark instead
        // of a gain.
        ShowFavor(character.MaxFavorRank,
            character.IsMaxGrade ? character.MaxFavorRank
                : FavorData.GetMaxFavorLevelByCharacterStarGrade(character.UniqueId, estimate.StarGrade));
    }

    private void ShowFavor(long now, long then)
    {
        var format = DataManager.Need<LocalizeData>().GetText("UI_CHARACTER_FAVORLEVEL");
        Utility.SetText(CurrentFavorStatValue, string.Format(CultureInfo.InvariantCulture, format, now));
        Utility.SetText(VirtualFavorStatValue, string.Format(CultureInfo.InvariantCulture, format, then));
        Utility.SetActive(FavorStat, now != then);
        Utility.SetActive(EmptyMark, now == then);
    }

    private void RecipeLoad(CharacterObject character)
    {
        var isMax = character.IsMaxGrade;
        Utility.SetActive(MaxGradeOn, isMax);
        Utility.SetActive(MaxGradeOff, !isMax);
        // These stand when no price is known, since the method then returns before writing its
        // own.
        ShowShortage("");
        Utility.SetText(CostText, "0");
        var grade = character.StarGrade;
        var row = character.TranscendenceExcel;
        // Skill groups are read at the index of the present star count and recipes one below it:
        // at two stars, group index 2 and recipe index 1. Hence the different range checks: a
        // grade equal to the length is too high for a group but still good for a recipe.
        var group = isMax || row.IsEmpty || grade >= row.SkillGroupIdALength ? "" : row.SkillGroupIdA(grade);
        isEmptyOpenSkill = UISkillInfo.IsEmptyGroup(group);
        Utility.SetActive(SkillWindow, !isEmptyOpenSkill);
        Utility.SetActive(SkillWindowEmpty, isEmptyOpenSkill);
        var recipe = isMax || row.IsEmpty || grade < 1 || grade > row.RecipeIdLength ? 0 : row.RecipeId(grade - 1);
        var isKnown = GrowthPrice.TryGet(recipe, out var price);
        // Runs even without a known price, so that the material slots are written on each load.
        var hasItems = SkillLevelUpIngredient.Fill(MaterialList, price.Items);
        ShowButton(isKnown && !isMax && Account.CanConsumeItem(recipe));
        if (!isEmptyOpenSkill && SkillInfo != null)
        {
            // Asks for the slot by the star to come. The skill's level is shown as at least 1,
            // because a skill not yet open may have a lower one.
            var slot = CharacterDBService.GetSkillSlotOfOpenSkill(grade + 1);
            SkillInfo.SetData(slot, character.ServerId, group,
                slot == SkillSlot.None ? 1 : Math.Max(1, CharacterDBService.GetSkillLevel(character.DB, slot)), false);
        }
        if (!isKnown)
            return;
        Utility.SetText(CostText, UIService.SetRequierCostApplyTextColor(price.Gold));
        ShowShortage(UIService.GetNotEnoughMessage(price.HasGold, hasItems));
    }

    public void OnClickTranscendence()
    {
        // Passes only with a student below her highest star and no request under way.
        if (CurCharacter is not { IsMaxGrade: false } character || IsPlayDirecting)
            return;
        // Set before sending, so that a second tap can't ask for another star while the answer is
        // awaited.
        IsPlayDirecting = true;
        Request(character.ServerId);
    }

    protected virtual void Request(long serverId) =>
        NetworkTaskManager.Send(new CharacterTranscendenceNetworkTask { TargetCharacterId = serverId });

    /// <summary>After a refusal everything is as before.</summary>
    private void HandleTranscendence(CharacterTranscendenceResponseMessage answer)
    {
        // Without a student there is nothing to present, so the flag is cleared as after a
        // refusal.
        if (answer.Error == WebAPIErrorCode.None && CurCharacter is CharacterObject character)
            Present(character);
        else
            IsPlayDirecting = false;
    }

    protected void Present(CharacterObject character)
    {
        // Uses what RecipeLoad found before the request; loading the next star's recipe before
        // this would name a different skill.
        Utility.SetActive(EmptyOpenSkillName, isEmptyOpenSkill);
        Utility.SetActive(HasOpenSkillName, !isEmptyOpenSkill);
        Utility.SetText(OpenSkillName, isEmptyOpenSkill || SkillInfo == null ? "" : SkillInfo.SkillName);
        for (var i = 0; i < StarList.Count; i++)
            StarList[i].SetActive(i < character.StarGrade);
        // The effects begin with the second star.
        for (var i = 0; i < StarEffectNormalList.Count; i++)
            StarEffectNormalList[i].SetActive(i != character.StarGrade - 2);
        // Exactly one star is accented and its normal effect is off: at three stars, index 1 in
        // both lists. At one star the index is -1, so no accent shows.
        for (var i = 0; i < StarAccentEffectList.Count; i++)
            StarAccentEffectList[i].SetActive(i == character.StarGrade - 2);
        OpenDetail?.ShowCharacter();
        StartRoutine(CoPresent());
    }

    private IEnumerator CoPresent()
    {
        using (InputProtecter.Hold(InputLayer.Temp1))
        {
            // Hidden while the effect runs, so that it can't be closed before its end.
            Utility.SetActive(CloseEffectDirectingButton, false);
            // Only creates the routine; none of it runs until it is yielded below. That is why the
            // dialog branch switches the effect on itself before it starts the dialog.
            var effect = CoPlayEffect();
            if (thanks != null && CurCharacter is CharacterObject character)
            {
                Utility.SetActive(UpGradeEffect, true);
                thanks.Init(DialogCategory.CharacterGet, character.UniqueId, DialogCondition.Prize0, OpenDetail?.characterInfo.SpineCharacter);
                thanks.StartDialog();
            }
            // The voice is for when no dialog is playing, so that the two don't speak over each
            // other. A missing dialog counts as not playing.
            if (thanks is not { IsPlaying: true } && voicePlayInfo != null)
                SoundManager.Instance.PlayVoice(voicePlayInfo.SoundClip);
            yield return effect;
        }
        // From here the player closes the effect by the button. Where none is bound, the routine
        // closes it itself, or the effect would stay on screen.
        Utility.SetActive(CloseEffectDirectingButton, true);
        IsPlayDirecting = false;
        if (CloseEffectDirectingButton == null)
            OnClickCloseDirecting();
    }

    /// <summary>As it stands after a star that has opened a skill.</summary>
    public void SampleRisen()
    {
        // Sets the texts that Present would set, with a fixed skill name, and plays the same
        // routine without a request.
        Utility.SetActive(HasOpenSkillName, true);
        Utility.SetActive(EmptyOpenSkillName, false);
        Utility.SetText(OpenSkillName, ScreenLooks.Localize("UI_Growth_NewSkill"));
        StartRoutine(CoPresent());
    }

    /// <summary>
    /// Reached by the button or from the end of CoPresent. The detail screen is renewed only now,
    /// once the effect no longer covers it.
    /// </summary>
    public virtual void OnClickCloseDirecting()
    {
        Utility.SetActive(UpGradeEffect, false);
        RefreshDetail();
    }
}
