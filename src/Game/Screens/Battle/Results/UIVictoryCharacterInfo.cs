/*
 * Fills one card of the winning team and lets its gauge rise. Initialize copies level and
 * experience before the answer; UpdateCharTag later reads the same character again and hands the
 * new values to CoUpdate, which runs the gauge from the copies to them. Calling Initialize again
 * after the answer would make old and new equal and the gain zero.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>A member of the team that has won, and how much she has learned.</summary>
public sealed class UIVictoryCharacterInfo : Behaviour
{
    public float gaugePlayTime = 1.2f;
    [Bind] public UICharacterCard characterCard = null!;
    [Bind] public Label expLabel = null!;
    [Bind] public Slider expSlider = null!;
    [Bind] public SceneObject expTweensRoot = null!;
    [Bind] public SceneObject emptyObject = null!;
    [Bind] public SceneObject cardObject = null!;
    [Bind] public SceneObject levelUpAnimation = null!;

    /// <summary>
    /// Plain copies, because the character's DB is read anew for the end of the gauge.
    /// </summary>
    private int oldLevel;
    private long oldExp;
    private CharacterObject? characterObject;
    private Tween[]? expTweens;

    private static CharacterData Characters => DataManager.Need<CharacterData>();

    protected override void OnEnable() => levelUpAnimation.SetActive(false);

    /// <summary>
    /// A slot that was switched off forgets its character, so UpdateCharTag does nothing until the
    /// next Initialize.
    /// </summary>
    protected override void OnDisable() => characterObject = null;

    public void SetEmpty()
    {
        characterObject = null;
        emptyObject.SetActive(true);
        cardObject.SetActive(false);
    }

    public void Initialize(long serverId, long characterId, BattleSummary battleSummary, bool mainCharacter) =>
        Initialize(BattleMembers.Find(battleSummary.BattleType, battleSummary.StageId, battleSummary.FixedEchelonId, serverId, characterId,
            mainCharacter));

    /// <summary>As she was before the answer.</summary>
    public void Initialize(CharacterObject? character)
    {
        emptyObject.SetActive(false);
        cardObject.SetActive(true);
        characterObject = character;
        expLabel.Text = "";
        // Without a character the card stays visible but is not refilled; only the experience text
        // has been cleared.
        if (character == null)
            return;
        oldLevel = character.DB.Level;
        oldExp = character.DB.Exp;
        characterCard.SetData(character, false, RewardTag.Default);
        // A lent student gains nothing here: her gauge is hidden, and UpdateCharTag passes over
        // her.
        var isLent = character.AssistDB != null;
        if (characterCard.AssistMark != null)
            characterCard.AssistMark.SetActive(isLent);
        expSlider.SceneObject.SetActive(!isLent);
        expSlider.Value = Share(oldLevel, oldExp);
    }

    /// <summary>
    /// With 30 of 120 points the gauge stands at 0.25. A level that requires nothing more counts as
    /// full, which also avoids dividing by zero.
    /// </summary>
    private static float Share(int level, long exp) =>
        Characters.GetRequiredExpToLevelUp(level) is > 0 and var needed ? (float)exp / needed : 1;

    /// <summary>The answer was applied: the gauge rises to what she knows now.</summary>
    public void UpdateCharTag()
    {
        // The object must be active in the scene as well, since the tweens and the routine below
        // are only started on a visible slot.
        if (characterObject is not { AssistDB: null } character || !SceneObject.ActiveInHierarchy)
            return;
        expTweens ??= [.. expTweensRoot.GetComponentsInChildren<Tween>(includeInactive: true)];
        foreach (var tween in expTweens)
        {
            tween.ResetToBeginning();
            tween.PlayForward();
        }
        StartRoutine(CoUpdate(character.DB.Level, character.DB.Exp));
    }

    /// <summary>At one speed through all levels, and exactly to its end.</summary>
    private IEnumerator CoUpdate(int newLevel, long newExp)
    {
        var gained = Characters.GetExpDiff(oldLevel, oldExp, newLevel, newExp);
        expLabel.Text = gained > 0 ? $"+{gained}" : WhyNothing(newLevel);
        // The step is scaled by the gain, so each gain takes about gaugePlayTime: 600 points in
        // 1.2 seconds move 500 a second. The floor of 0.01 prevents a division by zero, and a gain
        // of 0 skips the loop.
        for (var shown = 0f; shown < gained; shown += Time.Delta * gained / Math.Max(0.01f, gaugePlayTime))
        {
            var (level, exp) = (oldLevel, oldExp + (long)shown);
            // Counted afresh from the old values in each frame. At level 5 with 80 points, 100
            // needed and 50 shown, 130 passes the mark and becomes level 6 with 30. The climb
            // stops at newLevel.
            while (level < newLevel && Characters.GetRequiredExpToLevelUp(level) is var needed && exp >= needed)
            {
                exp -= needed;
                level++;
            }
            Show(level, exp);
            yield return null;
        }
        // The loop ends before it shows the full gain, so the exact end is set here.
        Show(newLevel, newExp);
    }

    /// <summary>At the player's own level she learns no more; one above it was only lent. Some battles bring no experience at all.</summary>
    private static string WhyNothing(int level)
    {
        // Only a student level with the account gets a reason: MaxForNow below the account's
        // highest level, Max once it is reached.
        if (level != ZorvAccount.Instance.AccountInfo.Level)
            return "";
        return ScreenLooks.Localize(level < ConstData.CommonData.AccountMaxLevel ? "UI_Mark_MaxForNow" : "UI_Mark_Max");
    }

    private void Show(int level, long exp)
    {
        expSlider.Value = Share(level, exp);
        characterCard.LevelText.Text = UIService.GetParcelLevelText(level);
        // Stays on once a higher level is shown; OnEnable turns it off for the next time.
        if (level > oldLevel)
            levelUpAnimation.SetActive(true);
    }
}
