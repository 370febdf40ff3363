// Phones keep no style sheet: a style costs them nothing before it is drawn.
export {};
