namespace Zorv.Data;

/// <summary>Some greetings fit one part of the day, others only after a battle. Their entry in the voice collection tells which.</summary>
public static class DialogOccasion
{
    private const string Won = "CV_Won", Lost = "CV_Lost";

    private static string lastBattle = "";

    /// <summary>Spoken of once, by the student that the player meets next.</summary>
    public static void RememberBattle(bool isWon) => lastBattle = isWon ? Won : Lost;

    public static void Forget() => lastBattle = "";

    public static bool IsOfLastBattle(string entry) => lastBattle != "" && entry == lastBattle;

    public static bool Fits(string entry) => entry switch
    {
        "CV_Morning" => Player.Current.Time.Hour is >= 5 and < 11,
        "CV_Day" => Player.Current.Time.Hour is >= 11 and < 17,
        "CV_Evening" => Player.Current.Time.Hour is >= 17 and < 22,
        "CV_Night" => Player.Current.Time.Hour is >= 22 or < 5,
        Won or Lost => IsOfLastBattle(entry),
        _ => true,
    };
}
