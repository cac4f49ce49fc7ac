/*
 * Builds the text that follows a board choice from the outcome, the encounter as it was before,
 * and the current save. Tell joins up to four lines: the sentence, the prize, the hearts and a
 * note on luck, each left out when it is empty. SentenceOf and TargetOf both work from the option
 * that OptionOf finds. Hearts and the checks for a dead or guarding player read TBGTask.SaveDB at
 * the moment of the call, so the text fits only while the save still stands where this outcome
 * left it.
 */
using System.Text;

namespace Zorv.Minigames;

/// <summary>Tells in words what a choice has led to: the dice, the story's sentence for that outcome, and what was won.</summary>
internal static class BoardWords
{
    private static MiniGameTableBoardData Rows => DataManager.Need<MiniGameTableBoardData>();

    private static string Text(string? key) => string.IsNullOrEmpty(key) ? "" : ScreenLooks.Localize(key);

    /// <summary>Empty when nothing was decided yet.</summary>
    public static string Tell(TBGOutcome outcome)
    {
        if (outcome.Before.EncounterInfo is not TBGEncounterInfo info)
            return "";
        var lines = new StringBuilder();
        Line(SentenceOf(outcome, info, OptionOf(outcome, info)));
        Line(PrizeOf(outcome));
        Line(Hearts(outcome));
        // Each miss makes the next throw a little better: worth knowing before one gives up.
        if (outcome is { Before: TBGBattleEncounterDB, Result: TBGDiceRollResult.Failure } && !TBGTask.SaveDB.Player.IsDead)
            Line(Text("TBG_Luck"));
        return $"{lines}";

        void Line(string line)
        {
            // The break goes before a line, and only when something stands there already, so lines
            // left out leave no blank ones.
            if (line != "")
                lines.Append(lines.Length == 0 ? "" : "\n").Append(line);
        }
    }

    /// <summary>The sum decides; dice that were won on the way tell what they can show.</summary>
    public static string RuleOf(TBGPlayerDB player)
    {
        // An id that isn't in the table, or belongs to another kind of item, means the plain sum
        // rule.
        if (!Rows.TryGetItemInfo(player.DiceId, out var dice) || dice.ItemType != TBGItemType.Dice)
            return Text("TBG_Sum");
        var (names, key) = (DataManager.Need<LocalizeEtcData>(), XXHashService.CalculateHash(dice.LocalizeEtcId));
        return $"{names.GetName(key)}: {names.GetDescription(key)}";
    }

    /// <summary>What the four dice together had to show.</summary>
    public static int TargetOf(TBGOutcome outcome) =>
        outcome.Before.EncounterInfo is not TBGEncounterInfo info || OptionOf(outcome, info) is not TBGEncounterOptionInfo option ? 0
            : IsFlight(outcome) ? option.RunawayOrHigherDiceCount : option.OptionSuccessOrHigherDiceCount;

    /// <summary>
    /// SelectedIndex counts only for random and facility encounters; others, such as battles and
    /// treasure boxes, use entry 0 whatever was chosen. An unknown option group gives null, which
    /// callers turn into an empty text or a target of 0.
    /// </summary>
    private static TBGEncounterOptionInfo? OptionOf(TBGOutcome outcome, TBGEncounterInfo info) =>
        Rows.TryGetEncounterOptionInfoByOptionGroupId(info.OptionGroupId, out var options)
            ? options.GetValueOrDefault(outcome.Before is TBGRandomEncounterDB or TBGFacilityEncounterDB ? outcome.SelectedIndex : 0) : null;

    /// <summary>Of both sides: the popup lies over the team's own hearts, and the enemy has none to look at.</summary>
    private static string Hearts(TBGOutcome outcome)
    {
        if (outcome is not { Before: TBGBattleEncounterDB, Dices.Count: > 0 })
            return "";
        var player = TBGTask.SaveDB.Player;
        var ours = ScreenLooks.Localize("TBG_Hearts", player.HitPoint, player.MaxHitPoint);
        // An enemy that is gone, or has no hit points on the current map, leaves only the team's
        // hearts in the line.
        return outcome.IsEnemyGone || TBGTask.SaveDB.CurrentMap?.Objects.GetValueOrDefault(outcome.Before.InvokerServerId)?.HitPoint is not int left
            ? ours : ours + "   " + ScreenLooks.Localize("TBG_Enemy_Hearts", left);
    }

    /// <summary>
    /// Before keeps the stage from before the choice. In this one the throw is for running away, so
    /// TargetOf takes the runaway count and SentenceOf the texts for a flight.
    /// </summary>
    private static bool IsFlight(TBGOutcome outcome) =>
        outcome.Before is TBGBattleEncounterDB { Stage: TBGBattleEncounterDB.TBGBattleEncounterStage.PreBattlePhase };

    private static string SentenceOf(TBGOutcome outcome, TBGEncounterInfo info, TBGEncounterOptionInfo? option)
    {
        var isGood = outcome.Result is TBGDiceRollResult result && TBGUtility.IsSuccess(result);
        // The order of the cases matters: a flight is sorted out before the end of the enemy or
        // the player, and a dead player before one who guarded. A battle round that meets none of
        // them falls to the default and takes the option's success or fail text.
        switch (outcome.Before)
        {
            case TBGBattleEncounterDB when outcome.Result == null:
                return "";
            case TBGBattleEncounterDB when IsFlight(outcome):
                return isGood ? Text(info.RunAwayStoryLocalize) : Text(option?.OptionFailLocalize);
            case TBGBattleEncounterDB when outcome.IsEnemyGone:
                return Text(info.ClearStoryLocalize);
            case TBGBattleEncounterDB when TBGTask.SaveDB.Player.IsDead:
                return Text(info.DefeatStoryLocalize);
            case TBGBattleEncounterDB when !isGood && TBGTask.SaveDB.Player.HasDefenceActivated:
                return Text("TBG_Guarded");
            // IsRealTreasure picks the sentence here, not the dice: isGood has no say.
            case TBGTreasureBoxEncounterDB { Stage: TBGTreasureBoxEncounterDB.TBGTreasureEncounterStage.PreReceiveReward } box:
                return Text(box.IsRealTreasure ? option?.OptionSuccessLocalize : option?.OptionFailLocalize);
            case TBGTreasureBoxEncounterDB:
                return "";
            case TBGFacilityEncounterDB:
                return Text(option?.OptionSuccessLocalize);
            case TBGRandomEncounterDB when outcome.Result == null:
                return "";
            default:
                return Text(isGood ? option?.OptionSuccessLocalize : option?.OptionFailLocalize);
        }
    }

    private static string PrizeOf(TBGOutcome outcome)
    {
        var names = DataManager.Need<LocalizeEtcData>();
        // A found item hides the rewards, so only one of the two is told. Dice are announced as
        // now rolling whatever ItemSlot says; for other items a slot of 0 or more means taken, a
        // negative one a full bag.
        if (outcome.ItemId is long id && Rows.TryGetItemInfo(id, out var item))
        {
            var form = item.ItemType == TBGItemType.Dice ? "TBG_Now_Rolling" : outcome.ItemSlot >= 0 ? "TBG_Got" : "TBG_Bag_Full";
            return TextUtil.ReplacePostposition(ScreenLooks.Localize(form,
                names.GetName(XXHashService.CalculateHash(item.LocalizeEtcId))));
        }
        return outcome.Rewards.Count == 0 || outcome.Before is TBGBattleEncounterDB ? ""
            : ScreenLooks.Localize("TBG_Got",
            string.Join(", ", outcome.Rewards.Select(parcel => $"{names.GetName(parcel)} {parcel.Amount.ToString("N0", GameSetting.LanguageCultureInfo)}")));
    }
}
