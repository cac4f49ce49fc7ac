using System.Numerics;

namespace Zorv.Engine;

/// <summary>
/// Two fingers for those that have a keyboard: a mouse can't be on both halves of the screen. F and J lie on the left and right half for as
/// long as they are held; D and K move that finger, or put a moving one down. Only games that are played with two thumbs switch it on:
/// elsewhere letters are text.
/// </summary>
public static class KeyFingers
{
    private const int FirstFinger = 20;

    private static readonly Hand Left = new(FirstFinger, 0.25f), Right = new(FirstFinger + 1, 0.75f);
    private static bool isOn;

    public static bool IsOn
    {
        get => isOn;
        set
        {
            isOn = value;
            if (!value)
                Lift();
        }
    }

    public static void Press(char key)
    {
        if (isOn)
            HandOf(key).Press(IsFlick(key));
    }

    public static void Release(char key) => HandOf(key).Release(IsFlick(key));

    /// <summary>No event tells when a key is let go over another window.</summary>
    public static void Lift()
    {
        foreach (var hand in new[] { Left, Right })
        {
            hand.Release(true);
            hand.Release(false);
        }
    }

    private static Hand HandOf(char key) => key is 'F' or 'D' ? Left : Right;

    private static bool IsFlick(char key) => key is 'D' or 'K';

    private sealed class Hand(int finger, float share)
    {
        private bool isHeld, isFlicking, isUp;

        private bool IsDown => isHeld || isFlicking;

        /// <summary>Moves go up and down in turn, so that the finger stays where it is.</summary>
        private Vector2 Place => new(Screen.Width * share, Screen.Height * (isUp ? 0.35f : 0.25f));

        public void Press(bool isFlick)
        {
            if (!IsDown)
                Input.Report(finger, TouchPhase.Began, Place);
            if (isFlick)
            {
                isUp = !isUp;
                Input.Report(finger, TouchPhase.Moved, Place);
                isFlicking = true;
            }
            else
                isHeld = true;
        }

        public void Release(bool isFlick)
        {
            if (!IsDown)
                return;
            if (isFlick)
                isFlicking = false;
            else
                isHeld = false;
            if (!IsDown)
                Input.Report(finger, TouchPhase.Ended, Place);
        }
    }
}
