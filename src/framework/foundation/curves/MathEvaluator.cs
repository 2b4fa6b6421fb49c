// Evaluates an arithmetic expression by converting it to postfix notation.
using System.Text;

namespace Vorel.Mathematics;

public static class MathEvaluator
{
    public static float EvaluateEquation(string equation) => EvaluatePostFix(ConvertInfixToPostfix(equation));

    /// <summary>Adds a space after each token. A comma counts as a decimal point.</summary>
    public static string ConvertInfixToPostfix(string infix)
    {
        var output = new StringBuilder();
        var number = new StringBuilder();
        var operators = new Stack<char>();
        bool afterClosing = false;
        foreach (char c in infix.Replace(',', '.'))
        {
            if (c == ' ') continue;
            // A minus is a sign if no number is being read, except after a closing parenthesis, where it subtracts.
            if (char.IsAsciiDigit(c) || c == '.' || (c == '-' && number.Length == 0 && !afterClosing))
            {
                number.Append(c);
                afterClosing = false;
                continue;
            }
            Flush(number, output);
            afterClosing = c == ')';
            if (c == '(') operators.Push(c);
            else if (c == ')')
            {
                while (operators.Count > 0 && operators.Peek() != '(') output.Append(operators.Pop()).Append(' ');
                operators.TryPop(out _);
            }
            else if (IsValidOperator(c))
            {
                while (operators.Count > 0 && operators.Peek() != '(' && ComparePrecedence(operators.Peek(), c)) output.Append(operators.Pop()).Append(' ');
                operators.Push(c);
            }
        }
        Flush(number, output);
        while (operators.Count > 0) output.Append(operators.Pop()).Append(' ');
        return output.ToString();
    }

    static void Flush(StringBuilder number, StringBuilder output)
    {
        if (number.Length > 0) output.Append(number).Append(' ');
        number.Clear();
    }

    public static float EvaluatePostFix(string postfix)
    {
        var values = new Stack<float>();
        var number = new StringBuilder();
        for (int i = 0; i < postfix.Length; i++)
        {
            char c = postfix[i];
            bool isSign = c == '-' && number.Length == 0 && i + 1 < postfix.Length && postfix[i + 1] != ' ';
            if (char.IsAsciiDigit(c) || c == '.' || isSign)
            {
                number.Append(c);
                continue;
            }
            if (number.Length > 0)
            {
                string text = number.ToString();
                if (float.TryParse(text, NumberStyles.Float | NumberStyles.AllowThousands, CultureInfo.CurrentCulture, out float value)) values.Push(value);
                else Log.Error("Equation invalid: " + text + " is not a float!");
                number.Clear();
            }
            if (!IsValidOperator(c)) continue;
            float next = values.Pop();
            values.Push(ApplyOperator(next, values.Pop(), c));
        }
        return values.Peek();
    }

    /// <summary>Returns whether the operator on the stack is applied before the next one is pushed. All operators are left-associative.</summary>
    public static bool ComparePrecedence(char top, char next) => top switch
    {
        '*' or '/' => next != '^',
        '+' or '-' => next is '+' or '-',
        _ => true,
    };

    public static float ApplyOperator(float operandNext, float operandPrevious, char op)
    {
        switch (op)
        {
            case '*': return operandNext * operandPrevious;
            case '+': return operandNext + operandPrevious;
            case '-': return operandPrevious - operandNext;
            case '^': return MathF.Pow(operandPrevious, operandNext);
            case '/' when operandNext != 0: return operandPrevious / operandNext;
            case '/': Log.Error("Divide by Zero!!! Common!"); return -1;
            default: return -1;
        }
    }

    public static bool IsValidOperator(char op) => op is '*' or '+' or '-' or '/' or '^';
}
